/** Replies that several parts of the app need. */
import type { RepairShopRecord } from '@/widget/requests';
import type { UserService } from '@/widget/script/url';
import { findCompanyPageLink } from './company-pages';
import { addGrowth } from './growth';
import { type Handlers, refuse } from './handlers';
import { subscribeToInvitees } from './invitee-events';
import { calculateBalance, addMovement } from './money';
import { getAddresses } from './profile';
import { findTracking } from './shipments';
import { toRepairShop, getShopsNear } from './shops';
import { getInvitees } from './team-people';
import { getTimeText } from './times';
import { demoGuids, createResettableRows } from './world';

/** Shops by province, city and district. */
function groupByRegion(shops: RepairShopRecord[]) {
  const regions: Record<string, Record<string, Record<string, RepairShopRecord[]>>> = {};
  for (const shop of shops) (((regions[shop.province] ??= {})[shop.city] ??= {})[shop.area] ??= []).push(shop);
  return regions;
}

/** Reward for inviter and new user: growth points, and a red packet in yuan. */
const INVITATION_REWARD = { growth: 50, red: 5 };
/** Registrations by inviter. Unlike a user's `inviterGuid`, this never changes. */
const invitations = createResettableRows(() =>
  Object.values(demoGuids).flatMap(inviter =>
    getInvitees(inviter).map(({ name, joinedAt }) => ({ inviterGuid: inviter, name, joinedAt })),
  ),
);
subscribeToInvitees((inviter, newStatus, invitee) => {
  if (newStatus !== 'user') return;
  invitations.push({ inviterGuid: inviter.guid, name: invitee.name, joinedAt: getTimeText() });
  for (const [receiver, tip] of [
    [inviter, '邀请好友奖励'],
    [invitee, '受邀注册奖励'],
  ] as const) {
    addGrowth(receiver, INVITATION_REWARD.growth);
    addMovement(receiver, 'red', 'IN', INVITATION_REWARD.red, tip);
  }
});

/** Handlers of paths that several parts of the app request. */
export const sharedHandlers = {
  'Money/walletMoney': ({ money }, { user }) => {
    if (!user) return refuse('请先登录');
    const wallet = calculateBalance(user, 'wallet');
    const ispay = wallet.lt(Number(money) || 0) ? 'NO' : 'YES';
    return {
      status: 200,
      ispay,
      isPay: ispay,
      mjin: wallet.toFixed(2),
      bamboo: calculateBalance(user, 'red').toFixed(2),
    };
  },
  'App/getWeb': ({ name }) => {
    const info = findCompanyPageLink(name);
    return info ? { info } : refuse('没有找到相关说明');
  },
  'Order/getLogisticsInfo': ({ com, code }, { user }) =>
    findTracking(com, code, getAddresses(user).find(({ is_default }) => is_default === 1)?.city ?? '成都市'),
  'REPAIR/wb_listall': ({ lng1, lat1 }) => ({
    list: { infoarry: groupByRegion(getShopsNear({ lng: Number(lng1), lat: Number(lat1) }).map(toRepairShop)) },
  }),
  'My/getInviteList': (_, { user }) => {
    if (!user) return refuse('请先登录');
    return {
      banner: 'invite.png',
      share_code: user.share_code,
      name: user.name,
      url: `/web/invite.html?s=${user.share_code}`,
      urlsrb: `/web/srb/invite.html?s=${user.share_code}`,
      invite: {
        list: invitations
          .filter(({ inviterGuid }) => inviterGuid === user.guid)
          .map(({ name, joinedAt }) => ({
            name,
            ct_time: joinedAt,
            GRO: String(INVITATION_REWARD.growth),
            BAM: String(INVITATION_REWARD.red),
          }))
          .toSorted((a, b) => b.ct_time.localeCompare(a.ct_time)),
      },
    };
  },
} satisfies Partial<Handlers<UserService>>;
