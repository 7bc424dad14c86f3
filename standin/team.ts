import type { CommunityMember } from '@/screens/partner/community/requests';
import type { SocialTreeNode, TeamHolderRow, TeamTreeNode } from '@/screens/partner/team/requests';
import type { UserService } from '@/widget/script/url';
import { HOME_CITY } from './account';
import { type Answers, refuse } from './answers';
import { lateMembers, shopFriends } from './earnings';
import { devices } from './kelvard';
import { boughtBy, textOf, timeText } from './money';
import { balanceOf, planCarsOf, sum } from './plan';
import { accounts, MEMBER, table, type User, users } from './world';

/** Somebody whom a partner has brought, in person or through others. */
interface Person {
  guid: string;
  name: string;
  tel: string;
  header: string;
  /** Who has invited this person; nobody knows it of those without a bound relation. */
  parent?: string;
  /** The code of the role, and whether a member is activated. */
  role: string;
  is_lock?: 'YES' | 'NO';
  joined: string;
  /** When the person became a member, and a partner. */
  member?: string;
  partner?: string;
  /** Its code. */
  city: string;
  /** In yuan. */
  spent: string;
  /** Since when the person takes part in the mutual-aid plan, and what is left there. */
  plan?: { since: string; left: number };
  /** Kelvard devices in use and in stock. */
  devices: number;
  stock: number;
}

const surnames = [...'林周陈苏王李张刘杨赵黄吴徐孙马朱胡郭何高罗郑梁谢'];
const given = ['子涵', '雨桐', '浩然', '思远', '晓峰', '佳怡', '建国', '美玲', '志强', '诗雨', '文博', '丽华', '俊杰', '欣妍', '国栋', '秀英', '天宇', '梦瑶', '海波', '静', '伟', '婉清', '少华', '嘉懿', '明', '若曦', '立群', '彤', '家豪'];
const longNames: Record<number, string> = { 4: '欧阳清风汽车生活服务部（高新店）', 22: 'Alexandra Konstantinopoulou', 61: '司马相如的成都老茶馆小分队' };

/** How many people each has invited, level by level; a level that is longer begins anew. */
const invitees = [[5, 0, 3, 8, 0, 2, 1, 0, 4, 0, 6, 2, 0, 1, 3], [2, 0, 1, 3, 0, 0, 1], [0, 1, 0, 2, 0, 0, 1], [0, 1, 0, 0, 1]];
/** Roles of those whom the partner has invited in person, and of the rest; a minus marks a member who isn't activated. Only who has joined can invite. */
const close = ['19', '5-', '18', '6', '11', '5', '10', '0', '17', '5-', '18', '6', '0', '5', '5'];
const leaders = ['5', '6', '5', '19', '5', '11', '5', '10'];
const others = ['0', '5-', '5', '0', '6'];
/** What is left in the plan, and for how many days the person has been in it. */
const plans: [left: number, days: number][] = [[38.6, 80], [0.62, 45], [0.04, 3], [12.4, 3], [25, 3], [8.15, 1], [0.95, 1], [30, 0]];

function person(
  number: number, children: number, parent: string | undefined, days: number, role = close[number] ?? (children ? leaders[number % leaders.length]! : others[number % others.length]!),
): Person {
  const name = longNames[number] ?? surnames[number % surnames.length]! + given[number % given.length]!;
  const isMember = role.startsWith('5'), joined = timeText(days);
  return {
    guid: `team-${number + 1}`, name, tel: number === 41 ? '028-85550126' : `138${String(20_000 + number * 7).padStart(8, '0')}`, header: number % 9 === 7 ? '' : `head/team-${number + 1}.png`, parent,
    role: role.replace('-', ''), ...isMember && { is_lock: role === '5' ? 'YES' : 'NO', member: joined }, ...Number(role) > 5 && { partner: joined }, joined, city: HOME_CITY, spent: role === '0' ? '0.00' : (number * 173.5 % 9000).toFixed(2),
    devices: children ? children * 4 + number % 5 : 0, stock: children ? number * 3 % 20 : 0,
  };
}

export const thisMonth = (time = '') => time.startsWith(timeText().slice(0, 7));
const daysOfMonth = () => {
  const now = new Date();
  return (now.getTime() - new Date(now.getFullYear(), now.getMonth(), 1).getTime()) / 86_400_000;
};
/** Those of the demo partner's friends who became members lately, the first of them a partner since. */
const risen = [11, 1, 5, 9, 13, 14];
const OTHER_CITY = '510700', THERE = 12;

/** The demo partner's team, five levels deep, some who have come without an invitation, two friends of the demo owner, and those of the partner who belongs to a shop. */
const people = table<Person>(() => {
  const all: Person[] = [];
  let level = close.map(() => ({ parent: accounts.partner, days: 420 }));
  for (let depth = 0; level.length; depth++) {
    const counts = level.map((_, i) => invitees[depth]?.[i % invitees[depth]!.length] ?? 0);
    const added = level.map(({ parent, days }, i) => person(all.length + i, counts[i]!, parent, days * (0.25 + i * 7 % 10 / 14)));
    level = added.flatMap(({ guid, joined }, i) => Array.from({ length: counts[i]! }, () => ({ parent: guid, days: (Date.now() - Date.parse(joined)) / 86_400_000 })));
    all.push(...added);
  }
  all.slice(2, 2 + plans.length).forEach((one, i) => { one.plan = { left: plans[i]![0], since: timeText(plans[i]![1]) }; });
  all.slice(close.length).forEach((one, i) => { if (i % 4 === 1) one.plan = { left: 20, since: one.joined }; });
  risen.forEach((number, i) => { all[number]!.member = timeText(lateMembers[i]); });
  all[3]!.partner = timeText(29);
  all[risen[0]!]!.partner = timeText(8);
  // However far the month has come, they have all become members in it.
  all.filter(({ member }, i) => i >= close.length && member && member < timeText(31)).slice(0, THERE)
    .forEach((one, i) => Object.assign(one, { city: OTHER_CITY, member: timeText(daysOfMonth() * i / THERE) }));
  return [
    ...all, ...Array.from({ length: 6 }, (_, i) => person(200 + i, 0, undefined, 2 + i * 5)),
    { ...person(208, 0, accounts.owner, 20), name: '晓峰' }, { ...person(213, 0, accounts.owner, 48), name: '一路向北' },
    ...shopFriends.map(({ daysAgo, isPartner }, i) => person(300 + i, 0, accounts.merchant, daysAgo, isPartner ? '6' : '5')),
  ];
});

const codeOf = ({ isPartner, level }: User) => isPartner ? '6' : level >= MEMBER ? '5' : '0';
/** A user as a team knows them. */
function personOf(user: User): Person {
  const { guid, name, tel, header, leader, registered, city = HOME_CITY } = user, bought = boughtBy(guid);
  const since = (code: string) => bought.find(({ goods }) => goods === code)?.time;
  const cars = planCarsOf(user), own = devices.filter(one => one.user === guid), role = codeOf(user);
  return {
    guid, name, tel, header, parent: leader, role, ...role === '5' && { is_lock: 'YES' }, joined: textOf(registered), member: since('MEM'), partner: since('JSHHR'), city, spent: sum(bought.map(({ amount }) => amount)).toFixed(2),
    ...cars.length && { plan: { since: textOf(Math.min(...cars.map(({ joined }) => joined))), left: sum(cars.map(balanceOf)).toNumber() } },
    devices: own.filter(({ bound }) => bound).length, stock: own.filter(({ bound }) => !bound).length,
  };
}

export const invitedBy = (guid?: string) => guid ? [...people.filter(({ parent }) => parent === guid), ...users.filter(({ leader }) => leader === guid).map(personOf)] : [];
export const teamOf = (guid?: string): Person[] => invitedBy(guid).flatMap(one => [one, ...teamOf(one.guid)]);
const levelsOf = (guid?: string): number => Math.max(0, ...invitedBy(guid).map(one => 1 + levelsOf(one.guid)));
/** Who only uses the app belongs to the team, but not to the matrix. */
const inMatrix = ({ role }: Person) => role !== '0';
const unbound = (user?: User) => user?.guid === accounts.partner ? people.filter(({ parent }) => !parent) : [];
/** Nobody learns anything about people of another team. */
const known = (user: User | undefined, guid: string) => [...teamOf(user?.guid), ...unbound(user)].find(one => one.guid === guid);
const STRANGER = '该用户不在您的团队中';

const treeNode = ({ guid, header, name, tel }: Person): SocialTreeNode => ({
  guid, header, name, tel, zhitui: invitedBy(guid).length,
  social_total_person: teamOf(guid).length, social_tree_person: teamOf(guid).filter(inMatrix).length, social_total_ceng: levelsOf(guid),
});
const matrixOf = (guid?: string) => invitedBy(guid).filter(inMatrix).map(treeNode);

const goods: [type: string, money: string, status: string][] = [['保险', '2680.00', '已出单'], ['商城', '128.00', '已完成'], ['车漆服务', '960.00', '待施工'], ['', '45.50', '已付款'], ['洗车', '29.90', '已完成'], ['会员', '298.00', '已退款']];
/** What people have bought since the month began: the demo partner's team however far it has come, and whoever became a member. */
const purchases = table(() => {
  const days = daysOfMonth();
  const buyers = teamOf(accounts.partner).filter(inMatrix).filter((one, i) => i % 4 === 0 || one.tel.includes('-'));
  return [
    ...buyers.map(({ guid }, i) => {
      const [type, pay_money, status] = goods[i % goods.length]!;
      return { buyer: guid, row: { type, pay_money, status, tb_time: timeText(days * i / buyers.length) } };
    }),
    ...people.filter(({ member }) => thisMonth(member)).map(({ guid, member }) => ({ buyer: guid, row: { type: '会员', pay_money: '99.00', status: '已付款', tb_time: member! } })),
  ];
});
/** By the goods code of the order; the app calls all others unknown. */
const types: Record<string, string> = { SHOP: '商城', MEM: '会员', XICHE: '洗车', CQ: '车漆服务', LIFEJECT: '到店服务', SRB: '互助', WZ: '违章代缴', NJ: '车辆年检', JSHHR: '合伙人', JSYSZ: '勇士组' };
/** This month's purchases of the user's matrix, the newest first. */
function purchasesOf(user?: User) {
  const boughtIn = ({ guid }: Person) => [
    ...purchases.filter(({ buyer }) => buyer === guid).map(({ row }) => row),
    ...boughtBy(guid).map(({ goods: code, amount, time }) => ({ type: types[code] ?? '', pay_money: amount, status: '已付款', tb_time: time })),
  ];
  const nameOf = (parent?: string) => [...people, ...users].find(({ guid }) => guid === parent)?.name ?? '';
  return teamOf(user?.guid).filter(inMatrix).flatMap(one => boughtIn(one).filter(({ tb_time }) => thisMonth(tb_time)).map(row => ({ ...row, tel: one.tel, tj_name: nameOf(one.parent) })))
    .toSorted((a, b) => b.tb_time.localeCompare(a.tb_time));
}

const roleNode = ({ guid, name, tel, role, is_lock }: Person): TeamTreeNode => ({ guid, name, tel, user_type: role, is_lock });
/** The more devices somebody has sold, the higher the level. */
const salesNode = ({ guid, name, tel, devices }: Person): TeamTreeNode => ({ guid, name, tel, user_type: devices > 20 ? 'purple' : devices > 8 ? 'orange' : devices ? 'green' : 'gray' });
const sellersOf = (guid?: string) => invitedBy(guid).filter(inMatrix).map(salesNode);

/** The company itself has brought whom nobody else has. */
function upline(user: User, user_type: string, nodeOf: (one: Person) => TeamTreeNode): TeamTreeNode {
  const leader = users.find(({ guid }) => guid === user.leader);
  if (leader) return nodeOf(personOf(leader));
  return user.guid === accounts.partner ? { guid: 'team-upline', name: '何建业', tel: '13800009001', user_type } : { guid: 'company', name: 'Mirelo养车', tel: '400-8816-968', user_type };
}
const oneself = ({ guid, name, tel }: User, user_type: string): TeamTreeNode => ({ guid, name, tel, user_type, is_lock: 'YES' });

const member = ({ guid, name, header, plan }: Person): CommunityMember => ({ guid, name, header, issrb: plan ? 'YES' : 'NO' });
const planMember = ({ guid, name, header, plan }: Person): CommunityMember => ({ guid, name, header, name_color: plan!.left < 0.1 ? 'red' : plan!.left < 1 ? 'yellow' : '' });
const inPlan = (user?: User) => invitedBy(user?.guid).filter(({ plan }) => plan);
const newest = (user?: User) => teamOf(user?.guid).filter(({ role, joined }) => role !== '0' && joined > timeText(60)).toSorted((a, b) => b.joined.localeCompare(a.joined));
const PREVIEW = 8;
const preview = (all: Person[], limit: string) => ({ list: (limit === 'YES' ? all.slice(0, PREVIEW) : all).map(member) });

const kinds: Record<string, (one: Person) => boolean> = {
  HHR: ({ role }) => Number(role) > 5, HY: ({ is_lock }) => is_lock === 'YES', DHY: ({ is_lock }) => is_lock === 'NO', YH: ({ role }) => role === '0',
};
const invitedAs = (user: User | undefined, kind: string) => invitedBy(user?.guid).filter(kinds[kind] ?? (() => false));
const roleNames: Record<string, string> = { 0: '用户', 5: '会员', 6: '代理商', 10: '总代理', 11: '经销商', 17: '总经销', 18: '运营商', 19: '城市经理(联创)' };

const holder = ({ name, tel, devices, stock, guid }: Person): TeamHolderRow => ({ name, tel, obd_num: devices, num: stock, repair_num: teamOf(guid).filter(({ plan }) => plan).length });

export const teamAnswers = {
  'Yangc/socialTree': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const team = teamOf(user.guid);
    return {
      user_info: {
        header: user.header, name: user.name, id: user.share_code, user_total_person: team.length, user_social_person: team.filter(inMatrix).length, user_total_ceng: levelsOf(user.guid),
        user_consume: boughtBy(user.guid).filter(({ time }) => thisMonth(time)).length, user_social_consume: purchasesOf(user).length,
      },
      social_data: matrixOf(user.guid),
    };
  },
  'Yangc/socialNextLevel': ({ user_guid }, { user }) => known(user, user_guid) ? { social_data: matrixOf(user_guid) } : refuse(STRANGER),
  'Yangc/social_consume_list': (_, { user }) => ({ social_list: purchasesOf(user) }),
  'Partner/teamFirst': (_, { user }) => user ? { shangji: upline(user, '10', roleNode), ziji: oneself(user, user.isPartner ? '6' : String(user.level)), xiaji: invitedBy(user.guid).map(roleNode) } : refuse('请先登录'),
  'Partner/teamSecond': ({ userGuid }, { user }) => known(user, userGuid) ? { xiaji: invitedBy(userGuid).map(roleNode) } : refuse(STRANGER),
  'Obdbindcount/teamFirst': (_, { user }) => user ? { shangji: upline(user, 'purple', salesNode), ziji: oneself(user, 'purple'), xiaji: sellersOf(user.guid) } : refuse('请先登录'),
  'Obdbindcount/teamSecond': ({ userGuid }, { user }) => known(user, userGuid) ? { xiaji: sellersOf(userGuid) } : refuse(STRANGER),
  'Partner/holder_info': (_, { user }) => {
    const own = invitedBy(user?.guid), deeper = teamOf(user?.guid).filter(({ parent }) => parent !== user?.guid);
    const rows = (from: Person[], ...roles: string[]) => from.filter(({ role }) => roles.includes(role)).map(holder);
    return { holder_c: rows(own, '10', '11', '19'), holder_city: rows(deeper, '19'), business_c: rows(own, '18', '6'), intersect: rows(own, '17') };
  },

  'Partner/shejiao': (_, { user }) => ({
    all: teamOf(user?.guid).length, hhr: invitedAs(user, 'HHR').length, hy: invitedAs(user, 'HY').length, dhy: invitedAs(user, 'DHY').length, yh: invitedAs(user, 'YH').length,
  }),
  'Partner/newMemList': ({ limit }, { user }) => preview(newest(user), limit),
  'Partner/noBindList': ({ limit }, { user }) => preview(unbound(user), limit),
  'Partner/userList': ({ type }, { user }) => ({ list: invitedAs(user, type).map(({ guid, name, header }) => ({ guid, name, header })) }),
  'Partner/srbList': (_, { user }) => ({ list: inPlan(user).slice(0, PREVIEW).map(planMember) }),
  'Partner/srbListmore': ({ date }, { user }) => ({ list: inPlan(user).filter(({ plan }) => plan!.since.startsWith(date)).map(planMember) }),
  'Partner/userInfo': ({ userGuid }, { user }) => {
    const one = known(user, userGuid);
    return one ? { header: one.header, name: one.name, totalMoney: one.spent, user_type: roleNames[one.role]!, tel: one.tel, agent_name: one.name, regTime: one.joined } : refuse(STRANGER);
  },
} satisfies Partial<Answers<UserService>>;
