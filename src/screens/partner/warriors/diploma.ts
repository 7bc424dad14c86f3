/*
 * Links each diploma state to the label of its button and the window that a tap opens. The object
 * given to `open` travels on as the data of that window. Two states share the form page, which can
 * tell them apart by `biyeStatus`.
 */
import { openInWin, openWithHeader } from '@/widget/script/win';
import type { DiplomaState } from './requests';

export const openUnderReviewPage = (name: string, data?: object) =>
  openWithHeader('win-bye-shenhe', { name, page: 'oa-audit', title: '审核中', data });

/** Label of each state, and the page that a tap opens. */
export const diplomaButtons: Record<DiplomaState, { label: string; open: (opener: object) => void }> = {
  weiwanshan: {
    label: '未完善',
    // `biyeStatus` comes after the spread, so it wins over a value already in `opener`.
    open: opener =>
      openInWin({
        name: 'fullInfo',
        page: 'oa-perfect-data',
        title: '完善勇士资料',
        data: { ...opener, biyeStatus: 'weiwanshan' },
      }),
  },
  yiwanshan: {
    label: '已完善',
    open: opener =>
      openWithHeader('win-bye-shenhe', {
        name: 'yiwanshan',
        page: 'oa-perfect-data',
        title: '勇士资料',
        data: { ...opener, biyeStatus: 'yiwanshan' },
      }),
  },
  shenhezhong: { label: '审核中', open: opener => openUnderReviewPage('shenhezhong', opener) },
  shibai: {
    label: '审核失败',
    open: data => openInWin({ name: 'shibai', page: 'oa-audit-failure', title: '晋升勇士组', data }),
  },
};
