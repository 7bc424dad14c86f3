/*
 * Measures how many members and partners each entrant has brought in while the campaign ran.
 * Nothing is counted up and stored: `progressOf` works everything out from the entrant's start and
 * end and the dates on the invited users. The buttons therefore change only the data beneath, by
 * creating paying friends or moving the end, and the next reading follows. The answer for users
 * uses the same calculation.
 */
import type { PartnerProgress } from '@/screens/partner/centre/requests';
import type { UserService } from '@/widget/script/url';
import { HOME_CITY, userWith } from './account';
import { type Answers, refuse } from './answers';
import { decidable } from './decisions';
import { join, packageOf } from './membership';
import { paidBefore, textOf } from './money';
import { promote } from './partners';
import { PARTNER_PRICE } from './ranks';
import { invitedBy } from './team';
import { accounts, table, type User, users } from './world';

const DAY_MS = 86_400_000, DAYS = 90, LONGER_DAYS = 30, VIPS = 10, PARTNERS = 5;

/**
 * `start` and `end` are in milliseconds. `isNew` only decides between NEW and OLD in the answer.
 */
interface Entrant { user: string; isNew: boolean; start: number; end: number }
/**
 * The end is counted from the start: 41 days ago leaves 49 to go, and 95 days ago means it ended 5
 * days ago.
 */
const entrant = (user: string, isNew: boolean, daysAgo: number): Entrant => ({ user, isNew, start: Date.now() - daysAgo * DAY_MS, end: Date.now() + (DAYS - daysAgo) * DAY_MS });
/** Who takes part in the campaign that rewards invitations. */
const entrants = table(() => [entrant(accounts.partner, true, 41), entrant(accounts.merchant, false, 95)]);

/** Those of the entrant's own people who became members, or partners, while the campaign ran. */
const brought = ({ user, start, end }: Entrant, as: 'member' | 'partner') => invitedBy(user)
  .flatMap(one => { const since = one[as]; return since && since >= textOf(start) && since <= textOf(end) ? [{ name: one.name, date: since.slice(0, 10) }] : []; })
  .toSorted((a, b) => a.date.localeCompare(b.date));

function progressOf(one: Entrant): PartnerProgress {
  // `brought` compares times as text, so the form `textOf` gives must sort in order of time and
  // match the stored dates.
  const { isNew, start, end } = one, vip = brought(one, 'member'), partner = brought(one, 'partner');
  // A part of a day counts as a whole one: 48.2 days show as 49. The campaign is over exactly when
  // this reaches 0.
  const left = Math.max(0, Math.ceil((end - Date.now()) / DAY_MS));
  // Held at 0 when a goal is passed, so 12 members don't give -2. The campaign is complete only
  // when both are 0. The percentages below are fractions up to 1: 4 of 10 members is 0.4.
  const still = [Math.max(0, VIPS - vip.length), Math.max(0, PARTNERS - partner.length)] as const;
  const [from, to] = [start, end].map(time => textOf(time).slice(0, 10));
  return {
    display: 'YES', partner_num: partner.length, vip_num: vip.length, end_day: left, is_end: left ? 'NO' : 'YES',
    partner_percent: Math.min(1, partner.length / PARTNERS), vip_percent: Math.min(1, vip.length / VIPS), end_day_percent: Math.min(1, (Date.now() - start) / (end - start)),
    intr: `您的活动于${from}开始，共${Math.round((end - start) / DAY_MS)}天，于${to}结束。`,
    vip, partner, is_complete: still.some(Boolean) ? 'NO' : 'YES', vip_num_still: still[0], partner_num_still: still[1], partner_type: isNew ? 'NEW' : 'OLD',
    tip: [`活动期内邀请${VIPS}位vip和${PARTNERS}位合伙人，奖励现金2000元`, '奖励在审核后7个工作日内转入钱包', '被邀请人退款的，不计入邀请人数'], html: '/web/company/saffrel.html',
  };
}

/**
 * Raised before each use, so each friend gets a phone number of their own.
 */
let lastFriend = 13_100_002_048;
/** Somebody registers with the leader's code and buys this. */
function bring(leader: User, goods: 'MEM' | 'JSHHR') {
  // The order number joins the goods and the friend's guid; the payment and the membership below
  // must carry the same one.
  const friend = userWith(String(++lastFriend), leader.share_code), order = `${goods}-${friend.guid}`, meal = packageOf('meal-light')!;
  const [name, amount] = goods === 'MEM' ? [meal.meal_name, meal.meal_price] : ['晋升合伙人', PARTNER_PRICE];
  paidBefore(friend.guid, order, { amount, name, goods }, 'WXPAY', 0);
  if (goods === 'MEM') join(friend, meal, order, HOME_CITY);
  else promote(friend);
}
/** Enough friends come today. */
function reachGoals(leader: User, { vip_num_still, partner_num_still }: PartnerProgress) {
  // Brings just what is missing: 4 members and 2 partners so far mean 6 and 3 more friends.
  for (let i = 0; i < Number(vip_num_still); i++) bring(leader, 'MEM');
  for (let i = 0; i < Number(partner_num_still); i++) bring(leader, 'JSHHR');
}
decidable('合伙人奖励活动', () => entrants.flatMap(one => {
  const user = users.find(({ guid }) => guid === one.user);
  // An entrant whose user no longer exists gives no entry.
  if (!user) return [];
  // The buttons keep this progress, so reaching the goals works with the numbers from when the
  // entry was made.
  const progress = progressOf(one), isOver = progress.is_end === 'YES';
  return [{
    id: one.user, title: user.name, details: [`已邀请${progress.vip_num}位vip、${progress.partner_num}位合伙人`],
    buttons: [
      ...!isOver && progress.is_complete === 'NO' ? [{ label: '邀请达标', act: () => reachGoals(user, progress) }] : [],
      isOver ? { label: '活动延期', act() { one.end = Date.now() + LONGER_DAYS * DAY_MS; } } : { label: '活动结束', act() { one.end = Date.now(); } },
    ],
  }];
}));

export const campaignAnswers = {
  'partner/partner_progress': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const own = entrants.find(one => one.user === user.guid);
    // Someone who doesn't take part sees a fresh campaign with `display` NO. The entrant made for
    // it is not put in the table, so asking enrols nobody.
    return own ? progressOf(own) : { ...progressOf(entrant(user.guid, true, 0)), display: 'NO' };
  },
} satisfies Partial<Answers<UserService>>;
