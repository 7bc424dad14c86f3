import Big from 'big.js';

const goods = ['车载香薰', '全合成机油小保养套餐', '冬季玻璃水两箱装', '车载吸尘器'];
const MONTH = 30.4;
/** What one share of a city has earned in each of the last months, in yuan, by where it came from. */
const cityMonths = [[41.2, 18.35], [38.9, 21.6], [44.05, 16.7], [47.3, 22.15], [52.6, 19.8], [49.95, 24.5]];
export const SHARE_EARNED = cityMonths.flat().reduce((sum, yuan) => sum.plus(yuan), new Big(0));
/** Shares that the partner has held all that time. */
export const HELD = 3;
export const CITY_TIP = '城市收益';

/** A friend who becomes a member brings the partner so many yuan, credited so many days later. */
export const FRIEND = { tip: '推荐奖励：好友成为会员', yuan: 60, days: 15 };
/** How many days ago friends of the demo partner became members lately. */
export const lateMembers = [38, 33, 26, 19, FRIEND.days, 0.1];
/** How many days ago the friends of the partner who belongs to a shop have come, one each week: every sixth to be a partner, the others as members. */
export const shopFriends = Array.from({ length: 12 }, (_, i) => ({ daysAgo: 90 - i * 7, isPartner: i % 6 === 5 }));

/** The partner's income of about a year: what for, yuan, and how many days ago it was credited. */
export const earnings: [tip: string, yuan: number, daysAgo: number][] = [
  ...Array.from({ length: 33 }, (_, i): [string, number, number] => [`商城销售收入：${goods[i % goods.length]!}`, 38.6 + i * 7.35, 355.3 - i * 10.9]),
  ...Array.from({ length: 11 }, (_, i): [string, number, number] => [`培训收入：第${i + 1}期新会员养车课`, 200, 340.6 - i * MONTH]),
  ...cityMonths.flatMap(([insurance = 0, mall = 0], i): [string, number, number][] => [
    [`${CITY_TIP}：保险经销`, insurance * HELD, 158.2 - i * MONTH], [`${CITY_TIP}：商城经销`, mall * HELD, 158.1 - i * MONTH],
  ]),
  ...[259, 146, ...lateMembers].filter(days => days >= FRIEND.days).map((days): [string, number, number] => [FRIEND.tip, FRIEND.yuan, days - FRIEND.days]),
  ['商城销售收入：车载应急启动电源（含充气泵、照明灯和收纳包，四季通用礼盒装）', 186.5, 1],
];

/** Earned some days ago, and credited in as many days. */
export const awaited: [tip: string, yuan: number, daysAgo: number, inDays: number][] = [
  ...Array.from({ length: 14 }, (_, i): [string, number, number, number] => [`商城销售收入：${goods[i % goods.length]!}`, 24.8 + i * 3.15, 14.2 - i, 0.8 + i]),
  ['培训收入：第12期新会员养车课', 200, 5, 10],
  ...lateMembers.filter(days => days < FRIEND.days).map((days): [string, number, number, number] => [FRIEND.tip, FRIEND.yuan, days, FRIEND.days - days]),
];

/** What the partner has moved into the wallet: yuan, and how many days ago. */
export const transfers: [yuan: number, daysAgo: number][] = [[600, 262.4], [1500, 153.7], [2000, 61.2]];
