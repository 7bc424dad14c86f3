import { userGuid } from '@/widget/script/user';
import { openInWin } from '@/widget/script/win';

/** The kinds of members that have a list of their own. */
export const titles: Record<string, string> = { HHR: '合伙人', HY: '活跃会员', DHY: '待激活会员', YH: '用户', new: '最新会员', nobind: '未绑定关系用户' };

export interface ListParam { type: string; userGuid: string }
export const openList = (type: string) =>
  openInWin({ name: 'activeMembers', page: 'oa-active-members', title: titles[type], data: { type, userGuid: userGuid() } });
