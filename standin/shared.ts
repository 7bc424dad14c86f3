import type { RepairShopRecord } from '@/widget/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { companyPage } from './company-pages';
import { grow } from './growth';
import { repairShop, shopsNear } from './merchants';
import { balance, move, timeText } from './money';
import { followRecruits } from './recruits';
import { track } from './shipments';
import { invitedBy } from './team';
import { accounts, table } from './world';

/** By province, city and district, as the server groups them. */
function byRegion(shops: RepairShopRecord[]) {
  const regions: Record<string, Record<string, Record<string, RepairShopRecord[]>>> = {};
  for (const shop of shops) (((regions[shop.province] ??= {})[shop.city] ??= {})[shop.area] ??= []).push(shop);
  return regions;
}

/** What both get when a friend registers with one's code: growth in g, and a red packet in yuan. */
const FOR_FRIEND = { growth: 50, red: 5 };
/** Who has come by whose code. That stays so, whoever leads them later. */
const invitations = table(() => Object.values(accounts).flatMap(by => invitedBy(by).map(({ name, joined }) => ({ by, name, joined }))));
followRecruits((leader, step, recruit) => {
  if (step !== 'user') return;
  invitations.push({ by: leader.guid, name: recruit.name, joined: timeText() });
  for (const [one, tip] of [[leader, '邀请好友奖励'], [recruit, '受邀注册奖励']] as const) {
    grow(one, FOR_FRIEND.growth);
    move(one, 'red', 'IN', FOR_FRIEND.red, tip);
  }
});

/** What many parts of the app ask. */
export const shared = {
  'Money/walletMoney': ({ money }, { user }) => {
    if (!user) return refuse('请先登录');
    const wallet = balance(user, 'wallet');
    const ispay = wallet.lt(Number(money) || 0) ? 'NO' : 'YES';
    return { status: 200, ispay, isPay: ispay, mjin: wallet.toFixed(2), bamboo: balance(user, 'red').toFixed(2) };
  },
  'App/getWeb': ({ name }) => {
    const info = companyPage(name);
    return info ? { info } : refuse('没有找到相关说明');
  },
  'Order/getLogisticsInfo': ({ com, code }) => track(com, code),
  'REPAIR/wb_listall': ({ lng1, lat1 }) => ({ list: { infoarry: byRegion(shopsNear({ lng: Number(lng1), lat: Number(lat1) }).map(repairShop)) } }),
  'My/getInviteList': (_, { user }) => {
    if (!user) return refuse('请先登录');
    return {
      banner: 'invite.png', share_code: user.share_code, name: user.name, url: `/web/invite.html?s=${user.share_code}`, urlsrb: `/web/srb/invite.html?s=${user.share_code}`,
      invite: { list: invitations.filter(({ by }) => by === user.guid).map(({ name, joined }) => ({ name, ct_time: joined, GRO: String(FOR_FRIEND.growth), BAM: String(FOR_FRIEND.red) })).toSorted((a, b) => b.ct_time.localeCompare(a.ct_time)) },
    };
  },
} satisfies Partial<Answers<UserService>>;
