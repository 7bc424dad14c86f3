/** The activity in which users get gifts for invited friends who buy a package. */
import type { Reward, RewardLogRow, ShippingAddress } from '@/screens/promotions/invitation/requests';
import type { UserService } from '@/widget/script/url';
import { registerPendingDecisions } from './decisions';
import { type Handlers, refuse, slicePage } from './handlers';
import { subscribeToInvitees } from './invitee-events';
import { getAddresses } from './profile';
import { createTrackingNumber } from './shipments';
import { getTimeText, getDateText } from './times';
import { demoGuids, createResettableRows, update, type User } from './world';

/** How many of each user's invitees bought a package. */
const memberCounts = createResettableRows<{ user: string; members: number }>(() => [
  { user: demoGuids.owner, members: 26 },
  { user: demoGuids.partner, members: 6 },
  { user: demoGuids.merchant, members: 3 },
]);
/**
 * An absent user matches no row and so counts as 0 members instead of failing.
 */
const countMembers = (user?: User) => memberCounts.find(row => row.user === user?.guid)?.members ?? 0;
// Only the step to member raises the count. The other statuses are ignored, so a member later
// reported as partner is not counted twice.
subscribeToInvitees((inviter, newStatus) => {
  if (newStatus !== 'member') return;
  const row = memberCounts.find(({ user }) => user === inviter.guid);
  // An inviter without a starting row gets one with the first member, otherwise that member would
  // be lost.
  if (row) row.members++;
  else memberCounts.push({ user: inviter.guid, members: 1 });
});
const BASE_REWARD = 39;
/**
 * Highest threshold first, because the lookup takes the first row that fits; in rising order, 26
 * members would already stop at 2. As it stands they match 21 and earn 15 times the base: 39 * 26
 * * 15 = 15210.
 */
const tiers: [from: number, times: number][] = [
  [51, 20],
  [31, 18],
  [21, 15],
  [11, 13],
  [5, 11],
  [2, 10],
];

const NAMES = [
  '车载香薰',
  '洗车毛巾套装',
  '手机支架',
  '玻璃水',
  '雨刮',
  '车载充电器',
  '坐垫',
  '空调滤清器',
  '行车记录仪',
  '应急电瓶',
  '全合成机油',
  '轮胎',
];
/**
 * The twelve names repeat, and the spec tells the rounds apart. The needs are the odd numbers from
 * 1 to 55 in rising order, which the sorting in activityRewards relies on. Indexes 4, 11, 18 and
 * 25 can't be redeemed.
 */
const rewards: Reward[] = Array.from({ length: 28 }, (_, i) => {
  const name = NAMES[i % NAMES.length]!;
  return {
    reward_id: `reward-${i + 1}`,
    reward_name: name,
    spec: i < NAMES.length ? '' : `（${i < 2 * NAMES.length ? '升级款' : '礼盒装'}）`,
    image_path: `/picture/goods/${name}.png`,
    needs: 1 + i * 2,
    is_up: i % 7 === 4 ? 0 : 1,
  };
});
/**
 * A value comes back as member_section and is split at the hyphen, so it must stay a pair of
 * numbers; the empty one sets no limit.
 */
const sections = [
  { key: '全部', value: '' },
  { key: '1-5名', value: '1-5' },
  { key: '6-20名', value: '6-20' },
  { key: '21名以上', value: '21-999' },
];

interface Log {
  id: string;
  user: string;
  reward: string;
  time: string;
  /**
   * Moves from 0 through 1 to 2, one step at a time, and is also the index into the state texts.
   */
  status: 0 | 1 | 2;
  trackingNumber: string;
  address: ShippingAddress;
}
const home = {
  name: '林知夏',
  tel: '13800000001',
  provide: '四川省',
  city: '成都市',
  county: '武侯区',
  address: '天府三街218号3栋1单元1201',
};
/**
 * One log in each status. Together they use 1 + 3 + 5 = 9 of the owner's 26 members, which leaves
 * 17 to spend.
 */
const logs = createResettableRows<Log>(() =>
  (
    [
      [0, 1],
      [1, 3],
      [2, 12],
    ] as const
  ).map(([status, daysAgo], i) => ({
    id: `log-${i + 1}`,
    user: demoGuids.owner,
    reward: `reward-${i + 1}`,
    time: getTimeText(daysAgo),
    status,
    trackingNumber: status ? createTrackingNumber(daysAgo - 1) : '',
    address: home,
  })),
);
const logsOf = (user?: User) => logs.filter(log => log.user === user?.guid);
const rewardOf = (id: string) => rewards.find(({ reward_id }) => reward_id === id);
/**
 * Spent members are not stored but summed from the logs, so adding a log is what charges the user.
 * Each log must name a reward that is in the list, or the sum throws.
 */
const countUsableMembers = (user?: User) =>
  countMembers(user) - logsOf(user).reduce((sum, { reward }) => sum + rewardOf(reward)!.needs, 0);
const states = ['等待发货', '已发货', '已签收'];

/** Reward period: not begun for the partner, over for the merchant, else open. */
function openStatus(user?: User) {
  // Both numbers are days ago, so negative ones lie ahead: the partner's period begins in 5 days,
  // the merchant's ended 2 days ago.
  const from = user?.guid === demoGuids.partner ? -5 : 10;
  const to = user?.guid === demoGuids.merchant ? 2 : -20;
  return {
    is_open: user?.guid === demoGuids.partner ? 0 : user?.guid === demoGuids.merchant ? 2 : 1,
    start_time: getDateText(from),
    end_time: getDateText(to),
  };
}

const PAGE_SIZE = 10;
/**
 * Takes just the address out of request fields that also carry ids, so those don't end up in the
 * log.
 */
const pickAddress = ({ name, tel, provide, city, county, address }: ShippingAddress): ShippingAddress => ({
  name,
  tel,
  provide,
  city,
  county,
  address,
});

/** Why the user can't have this reward, or an empty text. */
function findRefusalReason(user: User | undefined, reward?: Reward) {
  // The order decides which reason is shown when several apply: the period first, then the gift,
  // then the members.
  if (openStatus(user).is_open !== 1) return '现在不是兑换时间';
  if (!reward || reward.is_up === 0) return '该礼品已兑完';
  return countUsableMembers(user) < reward.needs
    ? `还差${reward.needs - countUsableMembers(user)}名推广会员，暂时不能兑换`
    : '';
}

registerPendingDecisions('活动礼品', () =>
  logs
    .filter(({ status }) => status === 0)
    .map(log => ({
      id: log.id,
      title: rewardOf(log.reward)!.reward_name,
      details: [log.address.name, log.address.address],
      buttons: [
        {
          label: '发货',
          // Status 1 takes the log off this list, closes its address to changes and lets the user
          // confirm receipt.
          act() {
            update(log, { status: 1, trackingNumber: createTrackingNumber() });
          },
        },
      ],
    })),
);

export const invitationHandlers = {
  'activity/newMemberActivity': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const members = countMembers(user);
    const time = tiers.find(([from]) => members >= from)?.[1] ?? 1;
    return {
      data: {
        active_time: `${getDateText(20)} 至 ${getDateText(-20)}`,
        member_count: members,
        reward: { base: BASE_REWARD, time, reward: BASE_REWARD * members * time },
        share_icon: '/picture/pic/pic_fx.jpg',
      },
    };
  },
  'activity/activityRewards': ({ page, member_sort, member_section, reward_name }, { user }) => {
    // '6-20' becomes 6 and 20, both inclusive. Without a section the defaults let every reward
    // through.
    const [from = 0, to = Infinity] = member_section ? member_section.split('-').map(Number) : [];
    const found = rewards.filter(
      ({ reward_name: name, needs }) => name.includes(reward_name) && needs >= from && needs <= to,
    );
    // The list already rises by needs, so DESC just reverses it. The reversal makes a copy, as the
    // shared list must keep its order.
    return {
      data: {
        open_status: openStatus(user),
        usable_member: countUsableMembers(user),
        rewards: slicePage(member_sort === 'DESC' ? found.toReversed() : found, page, PAGE_SIZE),
        condition_arr: sections,
      },
    };
  },
  'activity/reward_log': ({ page }, { user }) => ({
    data: {
      logs: slicePage(
        logsOf(user).toSorted((a, b) => b.time.localeCompare(a.time)),
        page,
        PAGE_SIZE,
      ).map(({ id, reward, time, status, trackingNumber }): RewardLogRow => {
        const { image_path, reward_name, spec, needs } = rewardOf(reward)!;
        return {
          log_id: id,
          image_path,
          reward_name,
          spec,
          needs,
          format_time: time,
          format_status: states[status]!,
          status,
          express: '顺丰速运',
          express_no: trackingNumber,
        };
      }),
    },
  }),
  'activity/checkIsEnough': ({ reward_id }, { user }) => {
    // The same check as in getReward, so a gift that passes here is refused there only if
    // something has changed in between.
    const reason = findRefusalReason(user, rewardOf(reward_id));
    if (reason) return refuse(reason);
    const defaultAddress = getAddresses(user).find(({ is_default }) => is_default === 1);
    // Having no default address is no refusal: the user may redeem but has to enter an address.
    if (!defaultAddress) return {};
    return {
      address_info: {
        name: defaultAddress.person,
        tel: defaultAddress.tel,
        provide: defaultAddress.prov,
        city: defaultAddress.city,
        county: defaultAddress.county,
        address: defaultAddress.street,
      },
    };
  },
  'activity/getLogAddress': ({ log_id }, { user }) => {
    const log = logsOf(user).find(({ id }) => id === log_id);
    return log ? { address_info: log.address } : refuse('记录不存在');
  },
  'activity/getReward': (fields, { user }) => {
    const reason = findRefusalReason(user, rewardOf(fields.reward_id));
    // An absent user already has a reason, as each reward needs at least one member. The test also
    // narrows the type for the code below.
    if (!user || reason) return refuse(reason || '请先登录');
    // The id comes from the length, which stays unique as long as no log is removed.
    logs.push({
      id: `log-${logs.length + 1}`,
      user: user.guid,
      reward: fields.reward_id,
      time: getTimeText(),
      status: 0,
      trackingNumber: '',
      address: pickAddress(fields),
    });
    return { msg: '兑换成功，礼品将在15天内发出' };
  },
  'activity/changeAddress': (fields, { user }) => {
    const log = logsOf(user).find(({ id }) => id === fields.log_id);
    // A log that is missing or another user's gives undefined here, and is refused like a shipped
    // one.
    if (log?.status !== 0) return refuse('礼品已发出，不能修改地址');
    // Replaces the object instead of editing it, because the starting logs share one address.
    log.address = pickAddress(fields);
    return { msg: '地址已修改' };
  },
  'activity/confirmReward': ({ log_id }, { user }) => {
    const log = logsOf(user).find(({ id }) => id === log_id);
    if (log?.status !== 1) return refuse('该礼品不能确认收货');
    log.status = 2;
    return { msg: '已确认收货，感谢参与' };
  },
} satisfies Partial<Handlers<UserService>>;
