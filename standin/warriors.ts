import type { DiplomaState } from '@/screens/partner/warriors/requests';
import type { WarriorState } from '@/screens/partner/centre/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { decidable, passOrRefuse } from './decisions';
import { grow } from './growth';
import { tell } from './inbox';
import { charge, paidBefore, refund, timeText } from './money';
import { DEPOSIT, WARRIOR_GROWTH } from './ranks';
import { followRecruits } from './recruits';
import { accounts, table, type User, users } from './world';

const DAY_MS = 86_400_000, MONTH_DAYS = 30, SECOND_MS = 1000;
const PARTNERS = 2;

interface Warrior {
  user: string;
  /** The order of the deposit. */
  order: string;
  start: number;
  end: number;
  state: Exclude<WarriorState, 'zhifu'>;
  /** Partners brought in since the start. */
  brought: number;
  reason: string;
  diploma: { state: DiplomaState; name: string; img: string };
}

const noDiploma = (): Warrior['diploma'] => ({ state: 'weiwanshan', name: '', img: '' });
function earlier(user: string, daysAgo: number, more: Partial<Warrior>): Warrior {
  const order = `JSYSZ-${user}`;
  paidBefore(user, order, { amount: DEPOSIT, name: '晋升勇士组', goods: 'JSYSZ' }, 'ALIPAY', daysAgo);
  const start = Date.now() - daysAgo * DAY_MS;
  return { user, order, start, end: start + MONTH_DAYS * DAY_MS, state: 'checking', brought: 0, reason: '', diploma: noDiploma(), ...more };
}

/** Partners who have paid the deposit of the warrior group. */
export const warriors = table<Warrior>(() => [
  earlier(accounts.partner, 45, { state: 'fail', brought: 1, reason: '考核期内推荐了1位合伙人，还差1位。毕业证已通过审核。', diploma: { state: 'yiwanshan', name: '苏晴', img: 'diploma.png' } }),
  earlier(accounts.merchant, 18, { brought: 1, diploma: { state: 'shibai', name: '陈志远', img: 'diploma.png' } }),
]);

function fail(one: Warrior, reason: string) {
  Object.assign(one, { state: 'fail', reason });
  tell(one.user, `您未能通过勇士组考核：${reason}`);
}

/** An assessment that has run out is lost. */
export function warriorOf(user?: User) {
  const one = warriors.find(row => row.user === user?.guid);
  if (one?.state === 'checking' && one.end <= Date.now()) fail(one, `考核期已结束。${one.diploma.state === 'yiwanshan' ? '' : '毕业证未通过审核；'}考核期内推荐了${one.brought}位合伙人，需要${PARTNERS}位。`);
  return one;
}

followRecruits((leader, step) => {
  const one = warriorOf(leader);
  if (step === 'partner' && one?.state === 'checking') one.brought++;
});

const nameOf = (guid: string) => users.find(user => user.guid === guid)?.name ?? '';
const running = () => warriors.filter(({ user }) => warriorOf(users.find(one => one.guid === user))?.state === 'checking');
decidable('勇士组考核', () => running().map(one => ({
  id: one.user, title: nameOf(one.user), details: [`已拓展${one.brought}位合伙人`, `${timeText((Date.now() - one.end) / DAY_MS)} 结束`],
  buttons: [
    ...passOrRefuse(() => {
      one.state = 'success';
      refund(one.order, { toWallet: true });
      tell(one.user, '恭喜您通过勇士组考核，保证金已退回钱包。');
    }, reason => fail(one, reason)),
    { label: '只剩30秒', act() { one.end = Date.now() + 30 * SECOND_MS; } },
  ],
})));
decidable('勇士毕业证', () => running().filter(({ diploma }) => diploma.state === 'shenhezhong').map(({ user, diploma }) => ({
  id: user, title: diploma.name, details: [nameOf(user)], pictures: [`pic/${diploma.img}`],
  buttons: passOrRefuse(() => {
    diploma.state = 'yiwanshan';
    tell(user, '您的毕业证已通过审核。');
  }, reason => {
    diploma.state = 'shibai';
    tell(user, `您的毕业证未通过审核：${reason}`);
  }),
})));

export const warriorAnswers = {
  'Partner/addYsz': ({ payType }, { user }) => {
    if (!user?.isPartner) return refuse('只有合伙人可以加入勇士组');
    const before = warriorOf(user);
    if (before && before.state !== 'fail') return refuse(before.state === 'success' ? '您已经是勇士组成员' : '您的考核正在进行中');
    const bill = charge(user, {
      amount: DEPOSIT, name: '晋升勇士组', goods: 'JSYSZ',
      settle() {
        const old = warriors.findIndex(row => row.user === user.guid);
        if (old >= 0) warriors.splice(old, 1);
        warriors.push({ user: user.guid, order: bill.orderNum, start: Date.now(), end: Date.now() + MONTH_DAYS * DAY_MS, state: 'checking', brought: 0, reason: '', diploma: noDiploma() });
        grow(user, WARRIOR_GROWTH);
      },
    }, payType) as Exclude<ReturnType<typeof charge>, ReturnType<typeof refuse>>;
    return { order_num: bill.orderNum, money: bill.payMoney, add_time: bill.orderTime, order_info: bill.order_info, grow: String(WARRIOR_GROWTH), bam: '0', share_grow: '0', share_bam: '0' };
  },
  'Partner/warStatus': (_, { user }) => {
    const one = warriorOf(user);
    if (!one) return refuse('您还没有参加勇士组考核');
    const dayOf = (time: number) => timeText((Date.now() - time) / DAY_MS).slice(0, 16);
    return {
      warrior_stime: dayOf(one.start), warrior_etime2: dayOf(one.end), warrior_num: one.brought,
      shen_miao: one.state === 'checking' ? Math.ceil((one.end - Date.now()) / SECOND_MS) : 0, biye_status: one.diploma.state, error_info: one.reason,
    };
  },
  'Partner/warInfoBack': (_, { user }) => {
    const one = warriorOf(user);
    return one ? { agent_name: one.diploma.name, tel: one.diploma.name && user!.tel, img: one.diploma.img } : refuse('您还没有参加勇士组考核');
  },
  'Partner/warInfoSave': ({ agentName, img }, { user }) => {
    const one = warriorOf(user);
    if (one?.state !== 'checking') return refuse('考核已结束，不能再提交资料');
    if (['shenhezhong', 'yiwanshan'].includes(one.diploma.state)) return refuse('资料已提交，请勿重复提交');
    if (!agentName || !img) return refuse('资料不完整');
    one.diploma = { state: 'shenhezhong', name: agentName, img };
    return { msg: '提交成功' };
  },
} satisfies Partial<Answers<UserService>>;
