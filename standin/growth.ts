import { accounts, table, type User } from './world';

/** What each user has grown by, month by month. It only ever grows. */
const grown = table<{ user: string; month: string; growth: number }>(() => [
  { user: accounts.owner, month: '2026-10', growth: 2600 },
  { user: accounts.owner, month: '2026-11', growth: 1480 },
  { user: accounts.merchant, month: '2026-11', growth: 860 },
  { user: accounts.partner, month: '2026-11', growth: 15600 },
]);
const rowsOf = (user?: User) => grown.filter(row => row.user === user?.guid);
export const growthOf = (user?: User) => rowsOf(user).reduce((sum, { growth }) => sum + growth, 0);
export const growthByMonth = (user?: User) => rowsOf(user).map(({ month: ym, growth: sum }) => ({ ym, sum }));

export function grow(user: User, growth: number) {
  const month = new Date().toISOString().slice(0, 7);
  const row = rowsOf(user).find(one => one.month === month);
  if (row) row.growth += growth;
  else grown.push({ user: user.guid, month, growth });
}
