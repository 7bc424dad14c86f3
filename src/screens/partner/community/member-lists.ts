/*
 * Opens the member list of a given type, passing the type and the current user's guid to the page.
 * `listTitles` supplies the window title, which is undefined for an unlisted type.
 */
import { userGuid } from '@/widget/script/user';
import { openInWin } from '@/widget/script/win';

/** Titles of the member lists, by type. */
export const listTitles: Record<string, string> = {
  HHR: '合伙人',
  HY: '活跃会员',
  DHY: '待激活会员',
  YH: '用户',
  new: '最新会员',
  nobind: '未绑定关系用户',
};

export interface MemberListData {
  type: string;
  userGuid: string;
}
export const openMemberList = (type: string) =>
  openInWin({
    name: 'activeMembers',
    page: 'oa-active-members',
    title: listTitles[type],
    data: { type, userGuid: userGuid() },
  });
