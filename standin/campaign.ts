import type { PartnerProgress } from '@/screens/partner/centre/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { decidable } from './decisions';
import { timeText } from './money';
import { followRecruits } from './recruits';
import { accounts, table, users } from './world';

const DAYS = 90, VIPS = 10, PARTNERS = 5;

interface Entrant { user: string; isNew: boolean; /** Days since the start. */ day: number; vip: [name: string, day: number][]; partner: [name: string, day: number][] }
/** Who takes part in the campaign that rewards invitations, and whom they have brought. */
export const entrants = table<Entrant>(() => [
  {
    user: accounts.partner, isNew: true, day: 41,
    vip: [['王子轩', 3], ['李思远', 8], ['欧阳若兰', 15], ['赵一鸣', 22], ['何静', 30], ['罗大成', 38]], partner: [['唐小川', 12], ['邓丽', 33]],
  },
  { user: accounts.merchant, isNew: false, day: 120, vip: Array.from({ length: VIPS }, (_, i) => [`车友${1024 + i * 37}`, 5 + i * 7]), partner: [['刘建国', 14], ['谢雨桐', 40]] },
]);

function progressOf({ isNew, day, vip, partner }: Entrant): PartnerProgress {
  const dated = (rows: [string, number][]) => rows.map(([name, invited]) => ({ name, date: timeText(day - invited).slice(0, 10) }));
  const left = Math.max(0, DAYS - day);
  const still = [Math.max(0, VIPS - vip.length), Math.max(0, PARTNERS - partner.length)] as const;
  return {
    display: 'YES', partner_num: partner.length, vip_num: vip.length, end_day: left, is_end: left ? 'NO' : 'YES',
    partner_percent: Math.min(1, partner.length / PARTNERS), vip_percent: Math.min(1, vip.length / VIPS), end_day_percent: Math.min(1, day / DAYS),
    intr: `您的活动于${timeText(day).slice(0, 10)}开始，共${DAYS}天，于${timeText(day - DAYS).slice(0, 10)}结束。`,
    vip: dated(vip), partner: dated(partner), is_complete: still.some(Boolean) ? 'NO' : 'YES', vip_num_still: still[0], partner_num_still: still[1], partner_type: isNew ? 'NEW' : 'OLD',
    tip: [`活动期内邀请${VIPS}位vip和${PARTNERS}位合伙人，奖励现金2000元`, '奖励在审核后7个工作日内转入钱包', '被邀请人退款的，不计入邀请人数'], html: '/web/company/saffrel.html',
  };
}

followRecruits((leader, step, { name }) => {
  const one = entrants.find(({ user }) => user === leader.guid);
  if (one && one.day < DAYS && step !== 'user') one[step === 'partner' ? 'partner' : 'vip'].push([name, one.day]);
});

/** Enough friends come today. */
function reachGoals({ day, vip, partner }: Entrant) {
  for (let i = vip.length; i < VIPS; i++) vip.push([`车友${2048 + i * 37}`, day]);
  for (let i = partner.length; i < PARTNERS; i++) partner.push([`伙伴${2048 + i * 37}`, day]);
}
/** None once the account is closed. */
const nameOf = (guid: string) => users.find(user => user.guid === guid)?.name;
decidable('合伙人奖励活动', () => entrants.filter(({ user }) => nameOf(user)).map(one => ({
  id: one.user, title: nameOf(one.user)!, details: [`已邀请${one.vip.length}位vip、${one.partner.length}位合伙人`],
  buttons: [
    ...one.vip.length < VIPS || one.partner.length < PARTNERS ? [{ label: '邀请达标', act: () => reachGoals(one) }] : [],
    one.day < DAYS ? { label: '活动结束', act() { one.day = DAYS; } } : { label: '活动延期', act() { one.day = DAYS - 30; } },
  ],
})));

export const campaignAnswers = {
  'partner/partner_progress': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const entrant = entrants.find(one => one.user === user.guid);
    return entrant ? progressOf(entrant) : { ...progressOf({ user: user.guid, isNew: true, day: 0, vip: [], partner: [] }), display: 'NO' };
  },
} satisfies Partial<Answers<UserService>>;
