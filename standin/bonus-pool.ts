/** The bonus pools (分红池): money that partners of a city share once they reach its goals. */
import type { BonusPoolCity } from '@/screens/partner/pool/requests';
import type { UserService } from '@/widget/script/url';
import { getCityCode, isSameCity } from './cities';
import { type Handlers, refuse } from './handlers';
import { getInvitees, getTeamOf, isThisMonth } from './team-people';
import { type User, users } from './world';

/**
 * Each key is used three times: in a pool's goals, in the progress, and as the prefix of answer
 * fields such as `team_num`. Renaming one changes the answer.
 */
const tasks = [
  { key: 'direct', name: '直推会员', desc: ['由您直接邀请、当月购买会员套餐的用户', '退款的会员不计入'] },
  { key: 'team', name: '伞下会员', desc: ['您团队中任意一级当月新增的会员', '包括您直推的会员'] },
  { key: 'plan', name: 'Sorbel互助车辆', desc: ['团队用户当月加入互助计划的车辆', '每位用户计一辆'] },
] as const;
type Task = (typeof tasks)[number]['key'];

/**
 * A city's bonus pool (分红池) in yuan; how many partners besides those in `users` share it, and how many shares they
 * hold; and the goals of the tasks.
 */
interface Pool {
  city: string;
  yuan: number;
  partnerCount: number;
  shares: number;
  /**
   * A task left out is not required. A goal that is given must be above zero, because progress is
   * divided by it.
   */
  goals: Partial<Record<Task, number>>;
}
const pools: Pool[] = [
  { city: '成都市', yuan: 36_800, partnerCount: 18, shares: 23, goals: { team: 20, direct: 5, plan: 10 } },
  { city: '德阳市', yuan: 4250.5, partnerCount: 0, shares: 0, goals: {} },
  { city: '绵阳市', yuan: 12_640, partnerCount: 5, shares: 6, goals: { team: 5 } },
];

/** The partner's progress with each task, in this city and month. */
function progressOf({ guid }: User, city: string): Record<Task, number> {
  // Cities are compared through their code and not by their text.
  const isInCity = (one: { city: string }) => isSameCity(one.city, getCityCode(city));
  // `direct` counts only the user's own invitees, while `team` and `plan` count over the whole
  // team in this city.
  const team = getTeamOf(guid).filter(isInCity);
  return {
    direct: getInvitees(guid).filter(one => isInCity(one) && isThisMonth(one.memberSince)).length,
    team: team.filter(({ memberSince }) => isThisMonth(memberSince)).length,
    plan: team.filter(({ plan }) => isThisMonth(plan?.since)).length,
  };
}
/** One share each time that all goals are reached. */
function sharesOf(user: User, { city, goals }: Pool) {
  const progress = progressOf(user, city);
  const goalEntries = Object.entries(goals) as [Task, number][];
  // The slowest task decides. With goals of 20, 5 and 10 and progress of 45, 12 and 31 the
  // quotients are 2, 2 and 3, which gives 2 shares. A pool without goals gives 0, since `Math.min`
  // of nothing would be Infinity.
  return goalEntries.length ? Math.min(...goalEntries.map(([key, goal]) => Math.floor(progress[key] / goal))) : 0;
}

function toPoolCity(user: User, pool: Pool): BonusPoolCity {
  const { city, yuan, goals } = pool;
  const progress = progressOf(user, city);
  const ownShares = sharesOf(user, pool);
  // Partners without a share are dropped, so that `person_num` counts only those who hold one.
  const earnedShares = users
    .filter(({ isPartner }) => isPartner)
    .map(one => sharesOf(one, pool))
    .filter(Boolean);
  // Starts from the shares held outside `users`: 23 plus earned shares of 2 and 1 make 26. Of
  // 36800 yuan one share is then worth 1415.38, and two are worth 2830.77. With no shares at all,
  // the `shares &&` below gives 0.00 and avoids a division by zero.
  const shares = earnedShares.reduce((sum, one) => sum + one, pool.shares);
  return {
    city,
    total_money: yuan.toFixed(2),
    person_num: pool.partnerCount + earnedShares.length,
    fen_num: shares,
    fen_money: (shares && yuan / shares).toFixed(2),
    my_fen_num: ownShares,
    yuqi_money: (shares && (yuan / shares) * ownShares).toFixed(2),
    key: Object.keys(goals),
    ...Object.fromEntries(
      tasks.flatMap(({ key, desc }) => {
        // A task without a goal gets 0 and shows 0%, again without dividing. Otherwise 7 of 20
        // shows 35%, and going past the goal stays at 100%.
        const goal = goals[key] ?? 0;
        return [
          [`${key}_num_total`, goal],
          [`${key}_num`, progress[key]],
          [`${key}_baifen`, `${goal && Math.min(100, Math.round((progress[key] / goal) * 100))}%`],
          [`${key}_desc`, JSON.stringify(desc.map(title => ({ title })))],
        ];
      }),
    ),
  };
}

/**
 * `total_key` names all tasks, while each city's `key` lists only those with a goal there.
 */
export const bonusPoolHandlers = {
  'Bonus/bonusNum': (_, { user }) =>
    user?.isPartner
      ? { ret: pools.map(pool => toPoolCity(user, pool)), total_key: tasks.map(({ key, name }) => ({ key, name })) }
      : refuse('您还没有参与分红池'),
} satisfies Partial<Handlers<UserService>>;
