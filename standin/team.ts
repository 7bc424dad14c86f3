/** A partner's team as the app shows it: trees, lists and purchases. The people are in `team-people.ts`. */
import type { CommunityMember } from '@/screens/partner/community/requests';
import type { SocialTreeNode, TeamHolderRow, TeamTreeNode } from '@/screens/partner/team/requests';
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from './handlers';
import { getPurchaseBills } from './money';
import {
  getTeamDepth,
  getDaysSinceMonthStart,
  findTeamMember,
  getInvitees,
  getPeopleWithoutInviter,
  getTeamOf,
  isInMatrix,
  isThisMonth,
  people,
  type Person,
  toPerson,
} from './team-people';
import { getTimeText } from './times';
import { createResettableRows, demoGuids, type User, users } from './world';

const NOT_IN_TEAM = '该用户不在您的团队中';

const toSocialNode = ({ guid, header, name, tel }: Person): SocialTreeNode => ({
  guid,
  header,
  name,
  tel,
  zhitui: getInvitees(guid).length,
  social_total_person: getTeamOf(guid).length,
  social_tree_person: getTeamOf(guid).filter(isInMatrix).length,
  social_total_ceng: getTeamDepth(guid),
});
const getMatrix = (guid?: string) => getInvitees(guid).filter(isInMatrix).map(toSocialNode);

const exampleGoods: [type: string, money: string, status: string][] = [
  ['保险', '2680.00', '已出单'],
  ['商城', '128.00', '已完成'],
  ['车漆服务', '960.00', '待施工'],
  ['', '45.50', '已付款'],
  ['洗车', '29.90', '已完成'],
  ['会员', '298.00', '已退款'],
];
/** Purchases since the start of the month: by the demo partner's team, and by new members. */
const purchases = createResettableRows(() => {
  const days = getDaysSinceMonthStart();
  const buyers = getTeamOf(demoGuids.partner)
    .filter(isInMatrix)
    .filter((one, i) => i % 4 === 0 || one.tel.includes('-'));
  return [
    ...buyers.map(({ guid }, i) => {
      const [type, pay_money, status] = exampleGoods[i % exampleGoods.length]!;
      return { buyer: guid, row: { type, pay_money, status, tb_time: getTimeText((days * i) / buyers.length) } };
    }),
    ...people
      .filter(({ memberSince }) => isThisMonth(memberSince))
      .map(({ guid, memberSince }) => ({
        buyer: guid,
        row: { type: '会员', pay_money: '99.00', status: '已付款', tb_time: memberSince! },
      })),
  ];
});
/** Names by the order's `goodsCode`; the app shows others as 未知. */
const goodsNames: Record<string, string> = {
  SHOP: '商城',
  MEM: '会员',
  XICHE: '洗车',
  CQ: '车漆服务',
  LIFEJECT: '到店服务',
  SRB: '互助',
  WZ: '违章代缴',
  NJ: '车辆年检',
  JSHHR: '合伙人',
  JSYSZ: '勇士组',
};
/** This month's purchases of the user's matrix, the newest first. */
function getMatrixPurchases(user?: User) {
  const getPurchasesBy = ({ guid }: Person) => [
    ...purchases.filter(({ buyer }) => buyer === guid).map(({ row }) => row),
    ...getPurchaseBills(guid).map(({ goodsCode: code, amount, time }) => ({
      type: goodsNames[code] ?? '',
      pay_money: amount,
      status: '已付款',
      tb_time: time,
    })),
  ];
  const getName = (wantedGuid?: string) => [...people, ...users].find(({ guid }) => guid === wantedGuid)?.name ?? '';
  return getTeamOf(user?.guid)
    .filter(isInMatrix)
    .flatMap(one =>
      getPurchasesBy(one)
        .filter(({ tb_time }) => isThisMonth(tb_time))
        .map(row => ({ ...row, tel: one.tel, tj_name: getName(one.inviterGuid) })),
    )
    .toSorted((a, b) => b.tb_time.localeCompare(a.tb_time));
}

const toRoleNode = ({ guid, name, tel, role, is_lock }: Person): TeamTreeNode => ({
  guid,
  name,
  tel,
  user_type: role,
  is_lock,
});
/** A node whose colour depends on the number of devices in use. */
const toSalesNode = ({ guid, name, tel, devices }: Person): TeamTreeNode => ({
  guid,
  name,
  tel,
  user_type: devices > 20 ? 'purple' : devices > 8 ? 'orange' : devices ? 'green' : 'gray',
});
const getSellers = (guid?: string) => getInvitees(guid).filter(isInMatrix).map(toSalesNode);

/** The user's inviter. Without one it is the company, and for the demo partner an invented person. */
function findInviterNode(user: User, user_type: string, toNode: (one: Person) => TeamTreeNode): TeamTreeNode {
  const leader = users.find(({ guid }) => guid === user.inviterGuid);
  if (leader) return toNode(toPerson(leader));
  return user.guid === demoGuids.partner
    ? { guid: 'team-upline', name: '何建业', tel: '13800009001', user_type }
    : { guid: 'company', name: 'Mirelo养车', tel: '400-8816-968', user_type };
}
const toOwnNode = ({ guid, name, tel }: User, user_type: string): TeamTreeNode => ({
  guid,
  name,
  tel,
  user_type,
  is_lock: 'YES',
});

const toCommunityMember = ({ guid, name, header, plan }: Person): CommunityMember => ({
  guid,
  name,
  header,
  issrb: plan ? 'YES' : 'NO',
});
const toPlanMember = ({ guid, name, header, plan }: Person): CommunityMember => ({
  guid,
  name,
  header,
  name_color: plan!.balance < 0.1 ? 'red' : plan!.balance < 1 ? 'yellow' : '',
});
const getInviteesInPlan = (user?: User) => getInvitees(user?.guid).filter(({ plan }) => plan);
const getNewestMembers = (user?: User) =>
  getTeamOf(user?.guid)
    .filter(({ role, joinedAt }) => role !== '0' && joinedAt > getTimeText(60))
    .toSorted((a, b) => b.joinedAt.localeCompare(a.joinedAt));
const PREVIEW_SIZE = 8;
const createPreview = (all: Person[], limit: string) => ({
  list: (limit === 'YES' ? all.slice(0, PREVIEW_SIZE) : all).map(toCommunityMember),
});

const kindFilters: Record<string, (one: Person) => boolean> = {
  HHR: ({ role }) => Number(role) > 5,
  HY: ({ is_lock }) => is_lock === 'YES',
  DHY: ({ is_lock }) => is_lock === 'NO',
  YH: ({ role }) => role === '0',
};
const getInviteesOfKind = (user: User | undefined, kind: string) =>
  getInvitees(user?.guid).filter(kindFilters[kind] ?? (() => false));
const roleNames: Record<string, string> = {
  0: '用户',
  5: '会员',
  6: '代理商',
  10: '总代理',
  11: '经销商',
  17: '总经销',
  18: '运营商',
  19: '城市经理(联创)',
};

const toHolderRow = ({ name, tel, devices, stock, guid }: Person): TeamHolderRow => ({
  name,
  tel,
  obd_num: devices,
  num: stock,
  repair_num: getTeamOf(guid).filter(({ plan }) => plan).length,
});

export const teamHandlers = {
  'Yangc/socialTree': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const team = getTeamOf(user.guid);
    return {
      user_info: {
        header: user.header,
        name: user.name,
        id: user.share_code,
        user_total_person: team.length,
        user_social_person: team.filter(isInMatrix).length,
        user_total_ceng: getTeamDepth(user.guid),
        user_consume: getPurchaseBills(user.guid).filter(({ time }) => isThisMonth(time)).length,
        user_social_consume: getMatrixPurchases(user).length,
      },
      social_data: getMatrix(user.guid),
    };
  },
  'Yangc/socialNextLevel': ({ user_guid }, { user }) =>
    findTeamMember(user, user_guid) ? { social_data: getMatrix(user_guid) } : refuse(NOT_IN_TEAM),
  'Yangc/social_consume_list': (_, { user }) => ({ social_list: getMatrixPurchases(user) }),
  'Partner/teamFirst': (_, { user }) => {
    if (!user) return refuse('请先登录');
    return {
      shangji: findInviterNode(user, '10', toRoleNode),
      ziji: toOwnNode(user, user.isPartner ? '6' : String(user.level)),
      xiaji: getInvitees(user.guid).map(toRoleNode),
    };
  },
  'Partner/teamSecond': ({ userGuid }, { user }) =>
    findTeamMember(user, userGuid) ? { xiaji: getInvitees(userGuid).map(toRoleNode) } : refuse(NOT_IN_TEAM),
  'Obdbindcount/teamFirst': (_, { user }) => {
    if (!user) return refuse('请先登录');
    return {
      shangji: findInviterNode(user, 'purple', toSalesNode),
      ziji: toOwnNode(user, 'purple'),
      xiaji: getSellers(user.guid),
    };
  },
  'Obdbindcount/teamSecond': ({ userGuid }, { user }) =>
    findTeamMember(user, userGuid) ? { xiaji: getSellers(userGuid) } : refuse(NOT_IN_TEAM),
  'Partner/holder_info': (_, { user }) => {
    const ownInvitees = getInvitees(user?.guid);
    const laterInvitees = getTeamOf(user?.guid).filter(({ inviterGuid }) => inviterGuid !== user?.guid);
    const rows = (from: Person[], ...roles: string[]) =>
      from.filter(({ role }) => roles.includes(role)).map(toHolderRow);
    return {
      holder_c: rows(ownInvitees, '10', '11', '19'),
      holder_city: rows(laterInvitees, '19'),
      business_c: rows(ownInvitees, '18', '6'),
      intersect: rows(ownInvitees, '17'),
    };
  },

  'Partner/shejiao': (_, { user }) => ({
    all: getTeamOf(user?.guid).length,
    hhr: getInviteesOfKind(user, 'HHR').length,
    hy: getInviteesOfKind(user, 'HY').length,
    dhy: getInviteesOfKind(user, 'DHY').length,
    yh: getInviteesOfKind(user, 'YH').length,
  }),
  'Partner/newMemList': ({ limit }, { user }) => createPreview(getNewestMembers(user), limit),
  'Partner/noBindList': ({ limit }, { user }) => createPreview(getPeopleWithoutInviter(user), limit),
  'Partner/userList': ({ type }, { user }) => ({
    list: getInviteesOfKind(user, type).map(({ guid, name, header }) => ({ guid, name, header })),
  }),
  'Partner/srbList': (_, { user }) => ({ list: getInviteesInPlan(user).slice(0, PREVIEW_SIZE).map(toPlanMember) }),
  'Partner/srbListmore': ({ date }, { user }) => ({
    list: getInviteesInPlan(user)
      .filter(({ plan }) => plan!.since.startsWith(date))
      .map(toPlanMember),
  }),
  'Partner/userInfo': ({ userGuid }, { user }) => {
    const one = findTeamMember(user, userGuid);
    if (!one) return refuse(NOT_IN_TEAM);
    return {
      header: one.header,
      name: one.name,
      totalMoney: one.spent,
      user_type: roleNames[one.role]!,
      tel: one.tel,
      agent_name: one.name,
      regTime: one.joinedAt,
    };
  },
} satisfies Partial<Handlers<UserService>>;
