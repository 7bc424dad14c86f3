import { getTimeText } from './times';
import { demoGuids, createResettableRows, type User } from './world';

/** Growth points (成长值) that users gained each month. */
const growthRows = createResettableRows<{ user: string; month: string; growth: number }>(() => [
  { user: demoGuids.owner, month: '2026-10', growth: 2600 },
  { user: demoGuids.owner, month: '2026-11', growth: 1480 },
  { user: demoGuids.merchant, month: '2026-11', growth: 860 },
  { user: demoGuids.partner, month: '2026-11', growth: 15600 },
]);
const getGrowthRows = (user?: Pick<User, 'guid'>) => growthRows.filter(row => row.user === user?.guid);
export const getGrowth = (user?: User) => getGrowthRows(user).reduce((sum, { growth }) => sum + growth, 0);
export const getGrowthByMonth = (user?: User) => getGrowthRows(user).map(({ month: ym, growth: sum }) => ({ ym, sum }));

export function addGrowth(user: Pick<User, 'guid'>, growth: number) {
  const month = getTimeText().slice(0, 7);
  const row = getGrowthRows(user).find(one => one.month === month);
  if (row) row.growth += growth;
  else growthRows.push({ user: user.guid, month, growth });
}
