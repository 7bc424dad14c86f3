/** The people whom partners have invited, directly or through others. */
import { HOME_CITY_CODE } from './account';
import { merchantInvitees, newMemberDaysAgo } from './example-earnings';
import { kelvardDevices } from './kelvard/devices';
import { getPurchaseBills } from './money';
import { calculatePlanBalance, getPlanVehicles, sumAmounts } from './plan';
import { DAY_MS, formatTime, getTimeText } from './times';
import { createResettableRows, demoGuids, MEMBER_LEVEL, update, type User, users } from './world';

/** A member of a partner's team, at any level. */
export interface Person {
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
export const getDaysSinceMonthStart = () => {
  const now = new Date();
  return (now.getTime() - new Date(now.getFullYear(), now.getMonth(), 1).getTime()) / DAY_MS;
};
/** The demo partner's invitees who became members lately, by index; the first is a partner now. */
const newMemberIndexes = [11, 1, 5, 9, 13, 14];
const OTHER_CITY = '510700';
const OTHER_CITY_MEMBERS = 12;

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
      update(one, { city: OTHER_CITY, memberSince: getTimeText((getDaysSinceMonthStart() * i) / OTHER_CITY_MEMBERS) }),
    );
}

/**
 * People who aren't in `users`: the demo partner's team, people without an inviter, and invitees of the owner and the
 * merchant.
 */
export const people = createResettableRows<Person>(() => {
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
export function toPerson(user: User): Person {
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
export const getTeamOf = (guid?: string): Person[] => getInvitees(guid).flatMap(one => [one, ...getTeamOf(one.guid)]);
export const getTeamDepth = (guid?: string): number =>
  Math.max(0, ...getInvitees(guid).map(one => 1 + getTeamDepth(one.guid)));
/** Whether a person is in the matrix: all but plain users. */
export const isInMatrix = ({ role }: Person) => role !== '0';
/** Only the demo partner may see them. */
export const getPeopleWithoutInviter = (user?: User) =>
  user?.guid === demoGuids.partner ? people.filter(({ inviterGuid }) => !inviterGuid) : [];
export const findTeamMember = (user: User | undefined, guid: string) =>
  [...getTeamOf(user?.guid), ...getPeopleWithoutInviter(user)].find(one => one.guid === guid);
