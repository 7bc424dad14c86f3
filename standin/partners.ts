/** The partner's home, and joining as a partner (合伙人). */
import type { PartnerButton, PartnerHome } from '@/screens/partner/centre/requests';
import type { UserService } from '@/widget/script/url';
import { addGrowth } from './growth';
import { type Handlers, refuse } from './handlers';
import { findCityShareFigures, getIncomeFigures } from './income';
import { notifyInviteeListeners } from './invitee-events';
import { prepareBill } from './money';
import { PARTNER_GROWTH, PARTNER_PRICE_YUAN } from './partner-prices';
import { getOrCreateProfile } from './profile';
import { signatures } from './signatures';
import { findWarrior } from './warriors';
import { getRoleName, update, type User } from './world';

const createButton = (name: string, title: string, icon: string, content?: string): PartnerButton => ({
  name,
  title,
  img: `${icon}.png`,
  content,
});
/** Buttons for all users. The page hides the warrior group from non-partners. */
const commonButtons = [
  createButton('jinshengy', '晋升勇士组', '勇士'),
  createButton('fenxiang', '推广素材', '推广'),
  createButton('fxqrcode', '推荐有礼', '礼'),
  createButton('Gufen', '换股资格', '换股'),
];
const partnerButtons = [
  createButton('team', '团队管理', '团队'),
  createButton('teamCommunity', '团队矩阵', '附近'),
  createButton('ETC', 'ETC订单', 'ETC'),
  createButton('hetong', '电子合同', '合同'),
  ...commonButtons,
  createButton(
    'YAJIN',
    '保证金',
    '保证金',
    '勇士组的保证金在考核通过后退回钱包。考核未通过的，可以重新缴纳并再次参加。',
  ),
];

function getIncomeFields(user: User): Pick<PartnerHome, 'income' | 'holer_show' | 'city_my_fix'> {
  const city = findCityShareFigures(user);
  return { income: getIncomeFigures(user), holer_show: city ? 'YES' : 'NO', city_my_fix: city?.my_fix };
}

export function makePartner(user: User) {
  user.isPartner = true;
  addGrowth(user, PARTNER_GROWTH);
  notifyInviteeListeners(user, 'partner');
}

export const partnerHandlers = {
  'Partner/index': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const warriorState = findWarrior(user)?.state ?? 'zhifu';
    return {
      user: {
        name: user.name,
        user_type: getRoleName(user),
        is_yongshi: ['checking', 'success'].includes(warriorState) ? 'YES' : 'NO',
      },
      yongshiStatus: warriorState,
      ...getIncomeFields(user),
      btn: {
        gongneng: user.isPartner ? partnerButtons : [createButton('jinsheng', '晋升合伙人', '晋升'), ...commonButtons],
      },
    };
  },
  'Partner/userAuth': (_, { user }) => ({ user_card_auth: user && getOrCreateProfile(user).identity?.auth_status }),
  'Partner/updateCity': ({ cityName, cityCode }, { user }) => {
    const signature = signatures.find(one => one.user === user?.guid);
    if (!signature || !cityCode) return refuse('请选择常驻城市');
    update(signature, { cityName, cityCode });
    return {};
  },
  'Partner/addPartner': ({ payType }, { user }) => {
    if (!user) return refuse('请先登录');
    if (user.isPartner) return refuse('您已经是合伙人');
    if (!signatures.some(one => one.user === user.guid)) return refuse('请先签名');
    const bill = prepareBill(
      user,
      {
        amount: PARTNER_PRICE_YUAN,
        name: '晋升合伙人',
        goodsCode: 'JSHHR',
        onPaid: () => makePartner(user),
      },
      payType,
    );
    if (!('orderNum' in bill)) return bill;
    return {
      order_num: bill.orderNum,
      money: bill.payMoney,
      add_time: bill.orderTime,
      grow: String(PARTNER_GROWTH),
      bam: '0',
      share_grow: '0',
      share_bam: '0',
    };
  },
} satisfies Partial<Handlers<UserService>>;
