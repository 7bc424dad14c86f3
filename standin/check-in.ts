/** The week's check-ins for red packets (签到领红包). */
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse, slicePage } from './handlers';
import { calculateBalance, addMovement } from './money';
import { DAY_MS, getTimeText, getDateText } from './times';
import { demoGuids, MEMBER_LEVEL, createResettableRows, type User } from './world';

interface CheckIn {
  user: string;
  day: string;
  time: string;
  money: string;
  tip: string;
}
/** Days since each missed check-in (签到). Only the latest can still be made up, if it was this week. */
const missedDaysAgo = [1, 4, 9];
const checkIns = createResettableRows<CheckIn>(() =>
  Array.from({ length: 28 }, (_, i) => 28 - i)
    .filter(daysAgo => !missedDaysAgo.includes(daysAgo))
    .map(daysAgo => {
      const time = getTimeText(daysAgo);
      return { user: demoGuids.owner, day: time.slice(0, 10), time, money: '0.16', tip: '每日签到' };
    }),
);
const checkInsOf = (user?: User) => checkIns.filter(row => row.user === user?.guid);

const weekdayOf = (day: string) => new Date(`${day}T12:00:00`).getDay() || 7;
function thisWeek() {
  const daysSinceMonday = weekdayOf(getDateText()) - 1;
  return Array.from({ length: 7 }, (_, i) => getDateText(daysSinceMonday - i));
}
const MAKE_UP_DAYS = 2;
const PAGE_SIZE = 15;

export const checkInHandlers = {
  'Yangc/getSignList': (_, { user }) => {
    if (!user) return refuse('请先登录');
    return {
      info: {
        new_redPaper: calculateBalance(user, 'red').toFixed(2),
        new_point: calculateBalance(user, 'points').toString(),
      },
      list: thisWeek().map((day, i) => {
        const checkIn = checkInsOf(user).find(row => row.day === day);
        return { week: i + 1, is_sign: checkIn ? 1 : 0, money: checkIn?.money };
      }),
    };
  },
  'Yangc/pointSign': ({ time }, { user }) => {
    if (!user) return refuse('请先登录');
    const day = time.slice(0, 10);
    const today = getDateText();
    const daysAgo = Math.round((Date.parse(today) - Date.parse(day)) / DAY_MS);
    if (!thisWeek().includes(day) || !(daysAgo >= 0 && daysAgo <= MAKE_UP_DAYS)) return refuse('只能补签本周最近2天');
    if (checkInsOf(user).some(row => row.day === day))
      return refuse(daysAgo ? '这一天已经签到' : '今天已经签到，明天再来吧');
    const points = calculateBalance(user, 'points');
    if (points.lte(0)) return refuse('您还没有积分，消费得积分后再来签到');
    const money = points
      .times(user.level >= MEMBER_LEVEL ? 0.0005 : 0.0003)
      .round(2, 3)
      .toFixed(2);
    const tip = daysAgo ? `补签${day.slice(5)}` : '每日签到';
    checkIns.push({ user: user.guid, day, time: getTimeText(), money, tip });
    addMovement(user, 'red', 'IN', money, '签到红包');
    return { msg: `${daysAgo ? '补签' : '签到'}成功，获得${money}元红包` };
  },
  'Yangc/pointSignList': ({ page }, { user }) => ({
    list: slicePage(checkInsOf(user).toReversed(), page, PAGE_SIZE).map(({ tip, time, money }) => ({
      tip,
      sign_time: time,
      money,
    })),
  }),
} satisfies Partial<Handlers<UserService>>;
