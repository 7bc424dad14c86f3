import { showAlert } from '@/engine/dialogs';
import { openWin } from '@/engine/windows';
import { openInWin, openWithHeader } from '@/widget/script/win';
import type { PartnerButton, PartnerHome } from './requests';

const SHARE_EXCHANGE_TEXT = 'Mirelo养车回馈部分股东参与本轮资本市场发行换股，现在拓展团队将会获得换股资格。';
const showHint = (text: string) => showAlert(text, '温馨提示');

interface ActionContext {
  home: PartnerHome;
  /** Window and frame of the partner centre. */
  opener: { winName: string; frameName: string };
}

/** Opens the page for the partner's state in the warrior group (勇士组), if there is one. */
function openWarriorPage({ home: { user, yongshiStatus: state }, opener }: ActionContext) {
  // In the state `zhifu` a partner can pay to join the group, unless he is in it already.
  if (state === 'zhifu' && user.is_yongshi === 'NO')
    openInWin({ name: 'promotion', page: 'oa-promotion', title: '晋升勇士组', data: opener });
  if (state === 'fail')
    openWithHeader('win-oa', { name: 'promotionFail', page: 'oa-nopass-check', title: '未通过考核', data: opener });
  if (state === 'checking')
    openWithHeader('win-oa', {
      name: 'promotionChecking',
      page: 'oa-check',
      title: '考核中',
      data: { ...opener, checkStatus: state },
    });
  if (state === 'success')
    openWithHeader('win-oa', {
      name: 'promotionSuccess',
      page: 'oa-check',
      title: '通过考核',
      data: { ...opener, checkStatus: state },
    });
}

const buttonActions: Record<string, (context: ActionContext) => unknown> = {
  Gufen: () => showHint(SHARE_EXCHANGE_TEXT),
  YAJIN: ({ home }) => showHint(home.btn.gongneng.findLast(({ name }) => name === 'YAJIN')?.content ?? ''),
  ETC: () => openInWin({ name: 'ETC-fx-jl', page: 'ETC-fx-jl', title: 'ETC直推订单', data: {} }),
  teamCommunity: () => openWin({ name: 'newTree', page: 'oa-new-tree' }),
  jinsheng: ({ opener: data }) =>
    openInWin({ name: 'promotionPartner', page: 'oa-promotion-partner', title: '晋升合伙人', data }),
  jinshengy: openWarriorPage,
  hetong: ({ opener: data }) => openInWin({ name: 'hetong', page: 'oa-contract', title: '电子合同', data }),
  fenxiang: ({ opener: data }) => openInWin({ name: 'share', page: 'oa-share-item', title: '推广素材', data }),
  fxqrcode: () => openInWin({ name: 'userRecomCourteous', page: 'user-recommend-courteous', title: '推荐有礼' }),
  team: () => openInWin({ name: 'oa-team-management', page: 'oa-team-management', title: '团队管理' }),
};

/** Runs a button of the partner centre. Unknown buttons do nothing. */
export const runButtonAction = ({ name }: PartnerButton, context: ActionContext) =>
  Object.hasOwn(buttonActions, name) && buttonActions[name]!(context);
