/*
 * Gives a team member's type its colour, with the lock flag choosing between the two entries that
 * share code 5.
 */
import type { TeamTreeNode } from './requests';

interface Role {
  code: string;
  text: string;
  colour: string;
  is_lock?: TeamTreeNode['is_lock'];
}

/** The roles in a team, with their colours. */
export const roles: Role[] = [
  { code: '0', text: '用户', colour: 'black' },
  { code: '5', is_lock: 'NO', text: '未激活会员', colour: '#7ed321' },
  { code: '5', is_lock: 'YES', text: '已激活会员', colour: '#6384f4' },
  { code: '6', text: '代理商', colour: '#E93333' },
  { code: '10', text: '总代理', colour: '#FDAEBC' },
  { code: '11', text: '经销商', colour: '#F647B8' },
  { code: '17', text: '总经销', colour: '#AA78F6' },
  { code: '18', text: '运营商', colour: '#FD8C27' },
  { code: '19', text: '城市经理(联创)', colour: '#984C31' },
];

/**
 * An entry without `is_lock` matches whatever the flag is. Type 5 with 'YES' skips the first code
 * 5 entry and gives #6384f4; a type that isn't listed gives undefined.
 */
export const getRoleColour = ({ user_type, is_lock }: TeamTreeNode) =>
  roles.find(role => role.code === String(user_type) && (!role.is_lock || role.is_lock === is_lock))?.colour;
