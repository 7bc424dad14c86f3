/** The warriors (勇士组): partners who pay a deposit, and get it back after inviting others within a month. */
import type { WarriorState } from '@/screens/partner/centre/requests';
import type { DiplomaState } from '@/screens/partner/warriors/requests';
import type { UserService } from '@/widget/script/url';
import { registerPendingDecisions, createReviewButtons } from './decisions';
import { addGrowth } from './growth';
import { type Handlers, refuse } from './handlers';
import { sendToInbox } from './inbox';
import { subscribeToInvitees } from './invitee-events';
import { prepareBill, addExampleBill, refund } from './money';
import { WARRIOR_DEPOSIT_YUAN, WARRIOR_GROWTH } from './partner-prices';
import { SECOND_MS, DAY_MS, formatTime } from './times';
import { demoGuids, createResettableRows, update, type User, users } from './world';

const MONTH_DAYS = 30;
const PARTNERS_NEEDED = 2;

interface Warrior {
  user: string;
  /** The order of the deposit. */
  order: string;
  start: number;
  end: number;
  state: Exclude<WarriorState, 'zhifu'>;
  /** Partners invited since the start. */
  invitedPartnerCount: number;
  reason: string;
  diploma: { state: DiplomaState; name: string; img: string };
}

const createEmptyDiploma = (): Warrior['diploma'] => ({ state: 'weiwanshan', name: '', img: '' });
function createExampleWarrior(user: string, daysAgo: number, more: Partial<Warrior>): Warrior {
  const order = `JSYSZ-${user}`;
  addExampleBill(
    user,
    order,
    { amount: WARRIOR_DEPOSIT_YUAN, name: '晋升勇士组', goodsCode: 'JSYSZ' },
    'ALIPAY',
    daysAgo,
  );
  const start = Date.now() - daysAgo * DAY_MS;
  return {
    user,
    order,
    start,
    end: start + MONTH_DAYS * DAY_MS,
    state: 'checking',
    invitedPartnerCount: 0,
    reason: '',
    diploma: createEmptyDiploma(),
    ...more,
  };
}

/** Partners who have paid the deposit of the warrior group. */
export const warriors = createResettableRows<Warrior>(() => [
  createExampleWarrior(demoGuids.partner, 45, {
    state: 'fail',
    invitedPartnerCount: 1,
    reason: '考核期内推荐了1位合伙人，还差1位。毕业证已通过审核。',
    diploma: { state: 'yiwanshan', name: '苏晴', img: 'diploma.png' },
  }),
  createExampleWarrior(demoGuids.merchant, 18, {
    invitedPartnerCount: 1,
    diploma: { state: 'shibai', name: '陈志远', img: 'diploma.png' },
  }),
]);

function failAssessment(warrior: Warrior, reason: string) {
  update(warrior, { state: 'fail', reason });
  sendToInbox(warrior.user, `您未能通过勇士组考核：${reason}`);
}

function failIfOverdue(warrior: Warrior) {
  if (warrior.state !== 'checking' || warrior.end > Date.now()) return;
  failAssessment(
    warrior,
    `考核期已结束。${warrior.diploma.state === 'yiwanshan' ? '' : '毕业证未通过审核；'}考核期内推荐了${warrior.invitedPartnerCount}位合伙人，需要${PARTNERS_NEEDED}位。`,
  );
}
/** The user's assessment (考核). It fails here if its time is over. */
export function findWarrior(user?: User) {
  const warrior = warriors.find(row => row.user === user?.guid);
  if (warrior) failIfOverdue(warrior);
  return warrior;
}

subscribeToInvitees((inviter, newStatus) => {
  const warrior = findWarrior(inviter);
  if (newStatus === 'partner' && warrior?.state === 'checking') warrior.invitedPartnerCount++;
});

const getUserName = (guid: string) => users.find(user => user.guid === guid)?.name ?? '';
/** Assessments, without those of closed accounts. Those whose time is over fail here. */
function getAssessments() {
  const assessments = warriors.filter(({ user }) => users.some(({ guid }) => guid === user));
  assessments.forEach(failIfOverdue);
  return assessments;
}
const getOpenAssessments = () => getAssessments().filter(({ state }) => state === 'checking');
registerPendingDecisions('勇士组考核', () =>
  getOpenAssessments().map(warrior => ({
    id: warrior.user,
    title: getUserName(warrior.user),
    details: [`已拓展${warrior.invitedPartnerCount}位合伙人`, `${formatTime(warrior.end)} 结束`],
    buttons: [
      ...createReviewButtons(
        () => {
          if (warrior.diploma.state !== 'yiwanshan') return '毕业证还没有通过审核';
          warrior.state = 'success';
          refund(warrior.order, { toWallet: true });
          sendToInbox(warrior.user, '恭喜您通过勇士组考核，保证金已退回钱包。');
          return undefined;
        },
        reason => failAssessment(warrior, reason),
      ),
      {
        label: '只剩30秒',
        act() {
          warrior.end = Date.now() + 30 * SECOND_MS;
        },
      },
    ],
  })),
);
registerPendingDecisions('勇士毕业证', () =>
  getAssessments()
    .filter(({ diploma }) => diploma.state === 'shenhezhong')
    .map(({ user, diploma }) => ({
      id: user,
      title: diploma.name,
      details: [getUserName(user)],
      pictures: [`pic/${diploma.img}`],
      buttons: createReviewButtons(
        () => {
          diploma.state = 'yiwanshan';
          sendToInbox(user, '您的毕业证已通过审核。');
        },
        reason => {
          diploma.state = 'shibai';
          sendToInbox(user, `您的毕业证未通过审核：${reason}`);
        },
      ),
    })),
);

export const warriorHandlers = {
  'Partner/addYsz': ({ payType }, { user }) => {
    if (!user?.isPartner) return refuse('只有合伙人可以加入勇士组');
    const earlierEntry = findWarrior(user);
    if (earlierEntry && earlierEntry.state !== 'fail')
      return refuse(earlierEntry.state === 'success' ? '您已经是勇士组成员' : '您的考核正在进行中');
    const bill = prepareBill(
      user,
      {
        amount: WARRIOR_DEPOSIT_YUAN,
        name: '晋升勇士组',
        goodsCode: 'JSYSZ',
        onPaid() {
          const old = warriors.findIndex(row => row.user === user.guid);
          if (old >= 0) warriors.splice(old, 1);
          warriors.push({
            user: user.guid,
            order: bill.orderNum,
            start: Date.now(),
            end: Date.now() + MONTH_DAYS * DAY_MS,
            state: 'checking',
            invitedPartnerCount: 0,
            reason: '',
            diploma: createEmptyDiploma(),
          });
          addGrowth(user, WARRIOR_GROWTH);
        },
      },
      payType,
    ) as Exclude<ReturnType<typeof prepareBill>, ReturnType<typeof refuse>>;
    return {
      order_num: bill.orderNum,
      money: bill.payMoney,
      add_time: bill.orderTime,
      order_info: bill.order_info,
      grow: String(WARRIOR_GROWTH),
      bam: '0',
      share_grow: '0',
      share_bam: '0',
    };
  },
  'Partner/warStatus': (_, { user }) => {
    const warrior = findWarrior(user);
    if (!warrior) return refuse('您还没有参加勇士组考核');
    const formatShortTime = (time: number) => formatTime(time).slice(0, 16);
    return {
      warrior_stime: formatShortTime(warrior.start),
      warrior_etime2: formatShortTime(warrior.end),
      warrior_num: warrior.invitedPartnerCount,
      shen_miao: warrior.state === 'checking' ? Math.ceil((warrior.end - Date.now()) / SECOND_MS) : 0,
      biye_status: warrior.diploma.state,
      error_info: warrior.reason,
    };
  },
  'Partner/warInfoBack': (_, { user }) => {
    const warrior = findWarrior(user);
    return warrior
      ? { agent_name: warrior.diploma.name, tel: warrior.diploma.name && user!.tel, img: warrior.diploma.img }
      : refuse('您还没有参加勇士组考核');
  },
  'Partner/warInfoSave': ({ agentName, img }, { user }) => {
    const warrior = findWarrior(user);
    if (warrior?.state !== 'checking') return refuse('考核已结束，不能再提交资料');
    if (['shenhezhong', 'yiwanshan'].includes(warrior.diploma.state)) return refuse('资料已提交，请勿重复提交');
    if (!agentName || !img) return refuse('资料不完整');
    warrior.diploma = { state: 'shenhezhong', name: agentName, img };
    return { msg: '提交成功' };
  },
} satisfies Partial<Handlers<UserService>>;
