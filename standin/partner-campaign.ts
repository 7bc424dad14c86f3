/** A partner's campaign of 90 days (活动), in which invited members and partners count. */
import type { PartnerProgress } from '@/screens/partner/centre/requests';
import type { UserService } from '@/widget/script/url';
import { HOME_CITY_CODE, findOrRegisterUser } from './account';
import { registerPendingDecisions } from './decisions';
import { type Handlers, refuse } from './handlers';
import { sendToInbox } from './inbox';
import { addMembership, findMemberPackage } from './membership';
import { addExampleBill, addMovement } from './money';
import { PARTNER_PRICE_YUAN } from './partner-prices';
import { makePartner } from './partners';
import { getInvitees } from './team-people';
import { DAY_MS, formatDate, formatTime } from './times';
import { demoGuids, createResettableRows, type User, users } from './world';

const CAMPAIGN_DAYS = 90;
const EXTENSION_DAYS = 30;
const MEMBER_GOAL = 10;
const PARTNER_GOAL = 5;
const REWARD_YUAN = 2000;

interface Entrant {
  user: string;
  isNew: boolean;
  start: number;
  end: number;
  isRewarded: boolean;
}
const createEntrant = (user: string, isNew: boolean, daysAgo: number): Entrant => ({
  user,
  isNew,
  start: Date.now() - daysAgo * DAY_MS,
  end: Date.now() + (CAMPAIGN_DAYS - daysAgo) * DAY_MS,
  isRewarded: false,
});
/** Partners in the campaign that rewards invitations. */
const entrants = createResettableRows(() => [
  createEntrant(demoGuids.partner, true, 41),
  createEntrant(demoGuids.merchant, false, 95),
]);

/** The entrant's invitees with a time during the campaign, such as that of becoming a member; the earliest first. */
const inviteesDuring = (
  { user, start, end }: Entrant,
  timeOf: (invitee: ReturnType<typeof getInvitees>[number]) => string | undefined,
) =>
  getInvitees(user)
    .flatMap(one => {
      const time = timeOf(one);
      return time && time >= formatTime(start) && time <= formatTime(end)
        ? [{ name: one.name, date: time.slice(0, 10) }]
        : [];
    })
    .toSorted((a, b) => a.date.localeCompare(b.date));

function progressOf(one: Entrant): PartnerProgress {
  const { isNew, start, end } = one;
  const vip = inviteesDuring(one, ({ memberSince }) => memberSince);
  const partner = inviteesDuring(one, invitee => invitee.partnerSince);
  const daysLeft = Math.max(0, Math.ceil((end - Date.now()) / DAY_MS));
  const missing = [Math.max(0, MEMBER_GOAL - vip.length), Math.max(0, PARTNER_GOAL - partner.length)] as const;
  const [from, to] = [start, end].map(formatDate);
  return {
    display: 'YES',
    partner_num: partner.length,
    vip_num: vip.length,
    end_day: daysLeft,
    is_end: daysLeft ? 'NO' : 'YES',
    partner_percent: Math.min(1, partner.length / PARTNER_GOAL),
    vip_percent: Math.min(1, vip.length / MEMBER_GOAL),
    end_day_percent: Math.min(1, (Date.now() - start) / (end - start)),
    intr: `您的活动于${from}开始，共${Math.round((end - start) / DAY_MS)}天，于${to}结束。`,
    vip,
    partner,
    is_complete: missing.some(Boolean) ? 'NO' : 'YES',
    vip_num_still: missing[0],
    partner_num_still: missing[1],
    partner_type: isNew ? 'NEW' : 'OLD',
    tip: [
      `活动期内邀请${MEMBER_GOAL}位vip和${PARTNER_GOAL}位合伙人，奖励现金${REWARD_YUAN}元`,
      '奖励在审核后7个工作日内转入钱包',
      '被邀请人退款的，不计入邀请人数',
    ],
    html: '/web/company/saffrel.html',
  };
}

let lastPhoneNumber = 13_100_002_048;
/** Registers a user with the inviter's code, who then buys a membership or becomes a partner. */
function addInvitee(inviter: User, goods: 'MEM' | 'JSHHR') {
  const invitee = findOrRegisterUser(String(++lastPhoneNumber), inviter.share_code);
  const order = `${goods}-${invitee.guid}`;
  const meal = findMemberPackage('meal-light')!;
  const [name, amount] = goods === 'MEM' ? [meal.meal_name, meal.meal_price] : ['晋升合伙人', PARTNER_PRICE_YUAN];
  addExampleBill(invitee.guid, order, { amount, name, goodsCode: goods }, 'WXPAY', 0);
  if (goods === 'MEM') addMembership(invitee, meal, order, HOME_CITY_CODE);
  else makePartner(invitee);
}
function addMissingInvitees(inviter: User, { vip_num_still, partner_num_still }: PartnerProgress) {
  for (let i = 0; i < Number(vip_num_still); i++) addInvitee(inviter, 'MEM');
  for (let i = 0; i < Number(partner_num_still); i++) addInvitee(inviter, 'JSHHR');
}
function payReward(entrant: Entrant) {
  entrant.isRewarded = true;
  addMovement({ guid: entrant.user }, 'wallet', 'IN', REWARD_YUAN, '合伙人活动奖励');
  sendToInbox(entrant.user, `合伙人活动奖励${REWARD_YUAN}元已存入钱包。`);
}
function endInDays(entrant: (typeof entrants)[number], days: number) {
  entrant.end = Date.now() + days * DAY_MS;
}
registerPendingDecisions('合伙人奖励活动', () =>
  entrants.flatMap(one => {
    const user = users.find(({ guid }) => guid === one.user);
    if (!user) return [];
    const progress = progressOf(one);
    const isOver = progress.is_end === 'YES';
    return [
      {
        id: one.user,
        title: user.name,
        details: [`已邀请${progress.vip_num}位vip、${progress.partner_num}位合伙人`],
        buttons: [
          ...(!isOver && progress.is_complete === 'NO'
            ? [{ label: '邀请达标', act: () => addMissingInvitees(user, progress) }]
            : []),
          ...(progress.is_complete === 'YES' && !one.isRewarded
            ? [{ label: '发放奖励', act: () => payReward(one) }]
            : []),
          isOver
            ? { label: '活动延期', act: () => endInDays(one, EXTENSION_DAYS) }
            : { label: '活动结束', act: () => endInDays(one, 0) },
        ],
      },
    ];
  }),
);

export const campaignHandlers = {
  'partner/partner_progress': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const ownEntry = entrants.find(one => one.user === user.guid);
    return ownEntry ? progressOf(ownEntry) : { ...progressOf(createEntrant(user.guid, true, 0)), display: 'NO' };
  },
} satisfies Partial<Handlers<UserService>>;
