import type { RechargeKind, RechargeTips } from '@/screens/energy/recharge/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { charge } from './money';
import { accounts, type User } from './world';

const names: Record<RechargeKind, string> = { oil: '加油卡', tel: '话费', power: '电费' };
const worth: Record<RechargeKind, number> = { oil: 50, tel: 10, power: 20 };
const each = (make: (kind: RechargeKind) => RechargeTips) => ({ oil: make('oil'), tel: make('tel'), power: make('power') });

/** Who has just joined gets coupons and an offer to share. */
const forNew = each(kind => ({
  money: worth[kind], msg: `充值95到账100，首次${names[kind]}充值再减${worth[kind]}元`, xuzhi: `/web/recharge/${kind}.html`,
  content: { title: `${names[kind]}充值93折`, content: '和我一起用Mirelo养车，充值更省钱', img: `recharge-${kind}.png`, url: `/web/activity/recharge.html?kind=${kind}`, id: `recharge-${kind}` },
}));
const forOthers = each(kind => ({
  money: 0, msg: `${names[kind]}充值95到账100`,
  content: `<h4>${names[kind]}充值须知</h4>1、请仔细核对号码，充值成功后不能退款。\n\r2、支付后1至3个工作日到账，节假日顺延。\n\r3、如有疑问请联系在线客服。`,
}));

/** Numbers that end like this are known to nobody. */
const UNKNOWN = '0000';
interface Order { money: string; card: string; tel: string; payType: string }
function order({ money, card, tel, payType }: Order, user: User | undefined, name: string) {
  if (!user) return refuse('请先登录');
  if ((card || tel).endsWith(UNKNOWN)) return refuse(`${name}号码不存在，请核对后再试`);
  return charge(user, { amount: money, name: `${name}充值`, goods: 'CHONG' }, payType);
}

export const rechargeAnswers = {
  'My/myYouka': (_, { user }) => user?.guid === accounts.newcomer
    ? { status: 200, is_new: 'YES', msg: forNew }
    : { status: 200, is_new: 'NO', is_500: user?.guid === accounts.owner ? 'YES' : 'NO', msg: forOthers },
  'My/recharge': (sent, { user }) => order(sent, user, sent.type === 'OIL' ? '加油卡' : '话费'),
  'My/c_power_order': (sent, { user }) => order(sent, user, '电费'),
} satisfies Partial<Answers<UserService>>;
