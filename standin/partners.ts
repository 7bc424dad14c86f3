import type { PartnerButton, PartnerHome } from '@/screens/partner/centre/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { grow } from './growth';
import { cityIncome, incomeFigures } from './income';
import { profileOf } from './mine';
import { charge } from './money';
import { PARTNER_GROWTH, PARTNER_PRICE } from './ranks';
import { tellLeader } from './recruits';
import { signatures } from './signatures';
import { warriorOf } from './warriors';
import { roleOf, type User } from './world';

const button = (name: string, title: string, icon: string, content?: string): PartnerButton => ({ name, title, img: `${icon}.png`, content });
/** The centre itself keeps the way into the warrior group for partners. */
const forAll = [button('jinshengy', '晋升勇士组', '勇士'), button('fenxiang', '推广素材', '推广'), button('fxqrcode', '推荐有礼', '礼'), button('Gufen', '换股资格', '换股')];
const forPartners = [
  button('team', '团队管理', '团队'), button('teamCommunity', '团队矩阵', '附近'), button('ETC', 'ETC订单', 'ETC'), button('hetong', '电子合同', '合同'), ...forAll,
  button('YAJIN', '保证金', '保证金', '勇士组的保证金在考核通过后退回钱包。考核未通过的，可以重新缴纳并再次参加。'),
];

function incomeOf(user: User): Pick<PartnerHome, 'income' | 'holer_show' | 'city_my_fix'> {
  const city = cityIncome(user);
  return { income: incomeFigures(user), holer_show: city ? 'YES' : 'NO', city_my_fix: city?.my_fix };
}

export function promote(user: User) {
  user.isPartner = true;
  grow(user, PARTNER_GROWTH);
  tellLeader(user, 'partner');
}

export const partnerAnswers = {
  'Partner/index': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const warrior = warriorOf(user)?.state ?? 'zhifu';
    return {
      user: { name: user.name, user_type: roleOf(user), is_yongshi: ['checking', 'success'].includes(warrior) ? 'YES' : 'NO' }, yongshiStatus: warrior, ...incomeOf(user),
      btn: { gongneng: user.isPartner ? forPartners : [button('jinsheng', '晋升合伙人', '晋升'), ...forAll] },
    };
  },
  'Partner/userAuth': (_, { user }) => ({ user_card_auth: user && profileOf(user).identity?.auth_status }),
  'Partner/updateCity': ({ cityName, cityCode }, { user }) => {
    const signed = signatures.find(one => one.user === user?.guid);
    if (!signed || !cityCode) return refuse('请选择常驻城市');
    Object.assign(signed, { cityName, cityCode });
    return {};
  },
  'Partner/addPartner': ({ payType }, { user }) => {
    if (!user) return refuse('请先登录');
    if (user.isPartner) return refuse('您已经是合伙人');
    if (!signatures.some(one => one.user === user.guid)) return refuse('请先签名');
    const bill = charge(user, {
      amount: PARTNER_PRICE, name: '晋升合伙人', goods: 'JSHHR',
      settle: () => promote(user),
    }, payType);
    return 'orderNum' in bill ? { order_num: bill.orderNum, money: bill.payMoney, add_time: bill.orderTime, grow: String(PARTNER_GROWTH), bam: '0', share_grow: '0', share_bam: '0' } : bill;
  },
} satisfies Partial<Answers<UserService>>;
