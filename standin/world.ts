/** The users, and the memory of all stand-ins. `resetWorld` returns it to the start. */
import { getTimeDaysAgo } from './times';
const resetFunctions: (() => void)[] = [];

/** Creates a table in memory, which `resetWorld` resets. */
export function createResettableRows<Row>(createRows: () => Row[]) {
  const rows = createRows();
  resetFunctions.push(() => rows.splice(0, rows.length, ...createRows()));
  return rows;
}
/** Changes some fields of a row. */
export const update = <Row extends object>(row: Row, changes: Partial<NoInfer<Row>>) => Object.assign(row, changes);
export const resetWorld = () => resetFunctions.forEach(reset => reset());
/** When the data was created: at the start, or by `resetWorld`. */
export const dataTime = createResettableRows(() => [Date.now()]);

const timers = new Set<ReturnType<typeof setTimeout>>();
resetFunctions.push(() => timers.forEach(clearTimeout));
/** A `setTimeout` that `resetWorld` cancels. */
export function runLater(ms: number, callback: () => void) {
  const timer = setTimeout(() => {
    timers.delete(timer);
    callback();
  }, ms);
  timers.add(timer);
}

export interface User {
  guid: string;
  /** Login token, sent with every request. */
  token: string;
  tel: string;
  name: string;
  header: string;
  share_code: string;
  /** 0: plain user, 4: merchant, 5 or more: member. Mostly sent as `user_type`. */
  level: number;
  isPartner?: boolean;
  /** Guid of the inviter. If that account closes, its own inviter takes over. */
  inviterGuid?: string;
  registeredAt: number;
  /** The code of the city that the user has named when becoming a member. */
  city?: string;
  lastLogin: number;
  /** Guid of a partner's own shop, or of the shop whose customer the user is. */
  shopGuid?: string;
  /** Hash of the login password. */
  password?: string;
  /** Hash of the pay password. */
  payPassword?: string;
  /** The WeChat account that logs in as this user. */
  openid?: string;
}

/** Hash of 123456, for both passwords. */
const DEMO_PASSWORD = '9501d7758beb40c9b97f196967e66184e8e3014b7bc683617cea0255f25ad04c';

/** Level of a new member. */
export const MEMBER_LEVEL = 5;

/** All users, first the demo accounts. */
export const users = createResettableRows<User>(() =>
  [
    {
      guid: 'user-owner',
      token: 'token-owner',
      tel: '13800000001',
      name: '林知夏',
      header: 'head/linzhixia.png',
      share_code: '880001',
      level: MEMBER_LEVEL,
      password: DEMO_PASSWORD,
      payPassword: DEMO_PASSWORD,
      openid: 'wechat-owner',
      registeredAt: getTimeDaysAgo(400),
    },
    {
      guid: 'user-newcomer',
      token: 'token-newcomer',
      tel: '13800000002',
      name: '周小满',
      header: 'head/zhouxiaoman.png',
      share_code: '880002',
      level: 0,
      registeredAt: getTimeDaysAgo(0),
    },
    {
      guid: 'user-merchant',
      token: 'token-merchant',
      tel: '13800000003',
      name: '陈师傅',
      header: 'head/chenshifu.png',
      share_code: '880003',
      level: 4,
      isPartner: true,
      shopGuid: 'shop-1',
      password: DEMO_PASSWORD,
      payPassword: DEMO_PASSWORD,
      registeredAt: getTimeDaysAgo(640),
    },
    {
      guid: 'user-partner',
      token: 'token-partner',
      tel: '13800000004',
      name: '苏晴',
      header: 'head/suqing.png',
      share_code: '880004',
      level: MEMBER_LEVEL,
      isPartner: true,
      shopGuid: 'shop-2',
      password: DEMO_PASSWORD,
      payPassword: DEMO_PASSWORD,
      registeredAt: getTimeDaysAgo(730),
    },
  ].map(user => ({ ...user, lastLogin: Date.now() })),
);

/** The user's role in Chinese, to be shown. */
export const getRoleName = ({ isPartner, level }: User) =>
  isPartner ? '合伙人' : level >= MEMBER_LEVEL ? '会员' : '用户';

export type DemoAccountName = 'owner' | 'newcomer' | 'merchant' | 'partner';
/** Guids of the demo accounts: a car owner, a new user, a partner with a shop, and a partner with a big team. */
export const demoGuids: Record<DemoAccountName, string> = {
  owner: 'user-owner',
  newcomer: 'user-newcomer',
  merchant: 'user-merchant',
  partner: 'user-partner',
};
export const getDemoUser = (account: DemoAccountName) => users.find(user => user.guid === demoGuids[account])!;

/** The codes that were sent by SMS, the newest first. */
export const smsCodes = createResettableRows<{ tel: string; code: string }>(() => []);
/** Whether this is the last code that went to the number. */
export const isSmsCodeCorrect = (tel: string, code: string) =>
  Boolean(code) && smsCodes.find(message => message.tel === tel)?.code === code;

/** Whether the text has the form of an identity card's number. */
export const isIdNumber = (text: string) => /^[1-9]\d{16}[\dXx]$/.test(text);
