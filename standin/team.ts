import type { CommunityMember } from '@/screens/partner/community/requests';
import type { SocialTreeNode, TeamHolderRow, TeamTreeNode } from '@/screens/partner/team/requests';
import type { UserService } from '@/widget/script/url';
import { HOME_CITY_CODE } from './account';
import { newMemberDaysAgo, merchantInvitees } from './example-earnings';
import { type Handlers, refuse } from './handlers';
import { kelvardDevices } from './kelvard';
import { getPurchaseBills } from './money';
import { calculatePlanBalance, getPlanVehicles, sumAmounts } from './plan';
import { DAY_MS, formatTime, getTimeText } from './times';
import { demoGuids, MEMBER_LEVEL, createResettableRows, update, type User, users } from './world';

/** A member of a partner's team, at any level. */
interface Person {
  guid: string;
  name: string;
  tel: string;
  header: string;
  /** Guid of the inviter; `undefined` if unknown. */
  inviterGuid?: string;
  /** Role code; `is_lock` is YES for activated members. */
  role: string;
  is_lock?: 'YES' | 'NO';
  joinedAt: string;
  /** When the person became a member; `partnerSince` likewise. */
  memberSince?: string;
  partnerSince?: string;
  /** City code. */
  city: string;
  /** In yuan. */
  spent: string;
  /** Date of joining the mutual-aid plan, and the balance there. */
  plan?: { since: string; balance: number };
  /** Kelvard devices in use and in stock. */
  devices: number;
  stock: number;
}

const surnames = [...'林周陈苏王李张刘杨赵黄吴徐孙马朱胡郭何高罗郑梁谢'];
const givenNames = [
  '子涵',
  '雨桐',
  '浩然',
  '思远',
  '晓峰',
  '佳怡',
  '建国',
  '美玲',
  '志强',
  '诗雨',
  '文博',
  '丽华',
  '俊杰',
  '欣妍',
  '国栋',
  '秀英',
  '天宇',
  '梦瑶',
  '海波',
  '静',
  '伟',
  '婉清',
  '少华',
  '嘉懿',
  '明',
  '若曦',
  '立群',
  '彤',
  '家豪',
];
const longNames: Record<number, string> = {
  4: '欧阳清风汽车生活服务部（高新店）',
  22: 'Alexandra Konstantinopoulou',
  61: '司马相如的成都老茶馆小分队',
};

/** Number of invitees per person, for each level; repeats for longer levels. */
const inviteeCounts = [
  [5, 0, 3, 8, 0, 2, 1, 0, 4, 0, 6, 2, 0, 1, 3],
  [2, 0, 1, 3, 0, 0, 1],
  [0, 1, 0, 2, 0, 0, 1],
  [0, 1, 0, 0, 1],
];
/** Roles of the demo partner's own invitees, then of deeper levels; `5-` is a member who isn't activated. */
const directRoles = ['19', '5-', '18', '6', '11', '5', '10', '0', '17', '5-', '18', '6', '0', '5', '5'];
const inviterRoles = ['5', '6', '5', '19', '5', '11', '5', '10'];
const leafRoles = ['0', '5-', '5', '0', '6'];
/** Balances in the mutual-aid plan, and days since joining. */
const examplePlans: [left: number, days: number][] = [
  [38.6, 80],
  [0.62, 45],
  [0.04, 3],
  [12.4, 3],
  [25, 3],
  [8.15, 1],
  [0.95, 1],
  [30, 0],
];

function createPerson(
  number: number,
  inviteeCount: number,
  inviterGuid: string | undefined,
  days: number,
  role = directRoles[number] ??
    (inviteeCount ? inviterRoles[number % inviterRoles.length]! : leafRoles[number % leafRoles.length]!),
): Person {
  const name = longNames[number] ?? surnames[number % surnames.length]! + givenNames[number % givenNames.length]!;
  const isMember = role.startsWith('5');
  const joined = getTimeText(days);
  return {
    guid: `team-${number + 1}`,
    name,
    tel: number === 41 ? '028-85550126' : `138${String(20_000 + number * 7).padStart(8, '0')}`,
    header: number % 9 === 7 ? '' : `head/team-${number + 1}.png`,
    inviterGuid,
    role: role.replace('-', ''),
    ...(isMember && { is_lock: role === '5' ? 'YES' : 'NO', memberSince: joined }),
    ...(Number(role) > 5 && { partnerSince: joined }),
    joinedAt: joined,
    city: HOME_CITY_CODE,
    spent: role === '0' ? '0.00' : ((number * 173.5) % 9000).toFixed(2),
    devices: inviteeCount ? inviteeCount * 4 + (number % 5) : 0,
    stock: inviteeCount ? (number * 3) % 20 : 0,
  };
}

export const isThisMonth = (time = '') => time.startsWith(getTimeText().slice(0, 7));
const daysSinceMonthStart = () => {
  const now = new Date();
  return (now.getTime() - new Date(now.getFullYear(), now.getMonth(), 1).getTime()) / DAY_MS;
};
/** The demo partner's invitees who became members lately, by index; the first is a partner now. */
const newMemberIndexes = [11, 1, 5, 9, 13, 14];
const OTHER_CITY = '510700',
  OTHER_CITY_MEMBERS = 12;

/** The demo partner's team, level by level. */
function createTeam() {
  const team: Person[] = [];
  let level = directRoles.map(() => ({ inviterGuid: demoGuids.partner, days: 420 }));
  for (let depth = 0; level.length; depth++) {
    const counts = level.map((_, i) => inviteeCounts[depth]?.[i % inviteeCounts[depth]!.length] ?? 0);
    const added = level.map(({ inviterGuid, days }, i) =>
      createPerson(team.length + i, counts[i]!, inviterGuid, days * (0.25 + ((i * 7) % 10) / 14)),
    );
    level = added.flatMap(({ guid, joinedAt }, i) =>
      Array.from({ length: counts[i]! }, () => ({
        inviterGuid: guid,
        days: (Date.now() - Date.parse(joinedAt)) / DAY_MS,
      })),
    );
    team.push(...added);
  }
  return team;
}
function addPlans(team: Person[]) {
  team.slice(2, 2 + examplePlans.length).forEach((one, i) => {
    one.plan = { balance: examplePlans[i]![0], since: getTimeText(examplePlans[i]![1]) };
  });
  team.slice(directRoles.length).forEach((one, i) => {
    if (i % 4 === 1) one.plan = { balance: 20, since: one.joinedAt };
  });
}
function addNewMembersAndPartners(team: Person[]) {
  newMemberIndexes.forEach((number, i) => {
    team[number]!.memberSince = getTimeText(newMemberDaysAgo[i]);
  });
  team[3]!.partnerSince = getTimeText(29);
  team[newMemberIndexes[0]!]!.partnerSince = getTimeText(8);
}
/** Moves some members to another city, where all become members this month, whatever day it is. */
function addMembersInOtherCity(team: Person[]) {
  team
    .filter(({ memberSince }, i) => i >= directRoles.length && memberSince && memberSince < getTimeText(31))
    .slice(0, OTHER_CITY_MEMBERS)
    .forEach((one, i) =>
      update(one, { city: OTHER_CITY, memberSince: getTimeText((daysSinceMonthStart() * i) / OTHER_CITY_MEMBERS) }),
    );
}

/**
 * People who aren't in `users`: the demo partner's team, people without an inviter, and invitees of the owner and the
 * merchant.
 */
const people = createResettableRows<Person>(() => {
  const team = createTeam();
  addPlans(team);
  addNewMembersAndPartners(team);
  addMembersInOtherCity(team);
  return [
    ...team,
    ...Array.from({ length: 6 }, (_, i) => createPerson(200 + i, 0, undefined, 2 + i * 5)),
    { ...createPerson(208, 0, demoGuids.owner, 20), name: '晓峰' },
    { ...createPerson(213, 0, demoGuids.owner, 48), name: '一路向北' },
    ...merchantInvitees.map(({ daysAgo, isPartner }, i) =>
      createPerson(300 + i, 0, demoGuids.merchant, daysAgo, isPartner ? '6' : '5'),
    ),
  ];
});

const getRoleCode = ({ isPartner, level }: User) => (isPartner ? '6' : level >= MEMBER_LEVEL ? '5' : '0');
/** A user as a team member. */
function toPerson(user: User): Person {
  const { guid, name, tel, header, inviterGuid, registeredAt, city = HOME_CITY_CODE } = user;
  const bought = getPurchaseBills(guid);
  const findPurchaseTime = (code: string) => bought.find(({ goodsCode }) => goodsCode === code)?.time;
  const cars = getPlanVehicles(user);
  const ownDevices = kelvardDevices.filter(one => one.user === guid);
  const role = getRoleCode(user);
  return {
    guid,
    name,
    tel,
    header,
    inviterGuid,
    role,
    ...(role === '5' && { is_lock: 'YES' }),
    joinedAt: formatTime(registeredAt),
    memberSince: findPurchaseTime('MEM'),
    partnerSince: findPurchaseTime('JSHHR'),
    city,
    spent: sumAmounts(bought.map(({ amount }) => amount)).toFixed(2),
    ...(cars.length && {
      plan: {
        since: formatTime(Math.min(...cars.map(({ joinedAt }) => joinedAt))),
        balance: sumAmounts(cars.map(calculatePlanBalance)).toNumber(),
      },
    }),
    devices: ownDevices.filter(({ boundAt }) => boundAt).length,
    stock: ownDevices.filter(({ boundAt }) => !boundAt).length,
  };
}

export function getInvitees(guid?: string) {
  if (!guid) return [];
  return [
    ...people.filter(({ inviterGuid }) => inviterGuid === guid),
    ...users.filter(({ inviterGuid }) => inviterGuid === guid).map(toPerson),
  ];
}
export const getTeam = (guid?: string): Person[] => getInvitees(guid).flatMap(one => [one, ...getTeam(one.guid)]);
const countLevels = (guid?: string): number => Math.max(0, ...getInvitees(guid).map(one => 1 + countLevels(one.guid)));
/** Whether a person is in the matrix: all but plain users. */
const isInMatrix = ({ role }: Person) => role !== '0';
const getPeopleWithoutInviter = (user?: User) =>
  user?.guid === demoGuids.partner ? people.filter(({ inviterGuid }) => !inviterGuid) : [];
const findTeamMember = (user: User | undefined, guid: string) =>
  [...getTeam(user?.guid), ...getPeopleWithoutInviter(user)].find(one => one.guid === guid);
const NOT_IN_TEAM = '该用户不在您的团队中';

const toSocialNode = ({ guid, header, name, tel }: Person): SocialTreeNode => ({
  guid,
  header,
  name,
  tel,
  zhitui: getInvitees(guid).length,
  social_total_person: getTeam(guid).length,
  social_tree_person: getTeam(guid).filter(isInMatrix).length,
  social_total_ceng: countLevels(guid),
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
  const days = daysSinceMonthStart();
  const buyers = getTeam(demoGuids.partner)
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
  return getTeam(user?.guid)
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
  getTeam(user?.guid)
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
  repair_num: getTeam(guid).filter(({ plan }) => plan).length,
});

export const teamHandlers = {
  'Yangc/socialTree': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const team = getTeam(user.guid);
    return {
      user_info: {
        header: user.header,
        name: user.name,
        id: user.share_code,
        user_total_person: team.length,
        user_social_person: team.filter(isInMatrix).length,
        user_total_ceng: countLevels(user.guid),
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
    const laterInvitees = getTeam(user?.guid).filter(({ inviterGuid }) => inviterGuid !== user?.guid);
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
    all: getTeam(user?.guid).length,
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
