/*
 * Decides what a tap on a button of the partner centre does. `runFunction` looks the button's name
 * up in a table and calls the entry with the home data and the centre's window and frame. Most
 * entries open a page, some of them handing on the opener, and two only show a hint. The warrior
 * button first picks its page from the partner's flag and state.
 */
import { showAlert } from '@/engine/dialogs';
import { openWin } from '@/engine/windows';
import { openInWin, openUnder } from '@/widget/script/win';
import type { PartnerButton, PartnerHome } from './requests';

const AGREED = 'Mirelo养车回馈部分股东参与本轮资本市场发行换股，现在拓展团队将会获得换股资格。';
const tell = (text: string) => showAlert(text, '温馨提示');

interface Asked {
  home: PartnerHome;
  /** The centre itself, as the pages it opens know it. */
  opener: { winName: string; frameName: string };
}

/** The page that fits the partner's way into the warrior group. Other states lead nowhere. */
function openWarriors({ home: { user, yongshiStatus: state }, opener }: Asked) {
  // Whoever is in the group already is never offered the payment page: YES with `zhifu` opens
  // nothing.
  if (user.is_yongshi === 'NO') {
    if (state === 'zhifu') openInWin({ name: 'promotion', page: 'oa-promotion', title: '晋升勇士组', data: opener });
    if (state === 'fail') openUnder('win-oa', { name: 'promotionFail', page: 'oa-nopass-check', title: '未通过考核', data: opener });
    return;
  }
  // This state and `success` share the page `oa-check`, so `checkStatus` goes along to tell them
  // apart.
  if (state === 'checking') openUnder('win-oa', { name: 'promotionChecking', page: 'oa-check', title: '考核中', data: { ...opener, checkStatus: state } });
  if (state === 'success') openUnder('win-oa', { name: 'promotionSuccess', page: 'oa-check', title: '通过考核', data: { ...opener, checkStatus: state } });
}

/**
 * Keys are button names as the server sends them. The lookup checks for own keys, so a name such
 * as `toString` doesn't reach a method inherited from `Object`.
 */
const functions: Record<string, (asked: Asked) => unknown> = {
  Gufen: () => tell(AGREED),
  // The text comes from the server. If several buttons have this name the last one counts, and
  // without a button or content the hint is empty.
  YAJIN: ({ home }) => tell(home.btn.gongneng.findLast(({ name }) => name === 'YAJIN')?.content ?? ''),
  ETC: () => openInWin({ name: 'ETC-fx-jl', page: 'ETC-fx-jl', title: 'ETC直推订单', data: {} }),
  teamCommunity: () => openWin({ name: 'newTree', page: 'oa-new-tree' }),
  jinsheng: ({ opener: data }) => openInWin({ name: 'promotionPartner', page: 'oa-promotion-partner', title: '晋升合伙人', data }),
  jinshengy: openWarriors,
  hetong: ({ opener: data }) => openInWin({ name: 'hetong', page: 'oa-contract', title: '电子合同', data }),
  fenxiang: ({ opener: data }) => openInWin({ name: 'share', page: 'oa-share-item', title: '推广素材', data }),
  fxqrcode: () => openInWin({ name: 'userRecomCourteous', page: 'user-recommend-courteous', title: '推荐有礼' }),
  team: () => openInWin({ name: 'oa-team-management', page: 'oa-team-management', title: '团队管理' }),
};

/** What a tap on a function does. One that this app doesn't know yet does nothing. */
export const runFunction = ({ name }: PartnerButton, asked: Asked) => Object.hasOwn(functions, name) && functions[name]!(asked);
