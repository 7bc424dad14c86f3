const fresh: (() => void)[] = [];

/** Rows in memory that all answers share. `resetWorld` puts the first ones back. */
export function table<Row>(first: () => Row[]) {
  const rows = first();
  fresh.push(() => rows.splice(0, rows.length, ...first()));
  return rows;
}
export const resetWorld = () => fresh.forEach(reset => reset());

const timers = new Set<ReturnType<typeof setTimeout>>();
fresh.push(() => timers.forEach(clearTimeout));
/** What happens a while later in the world, unless that is put back before. */
export function later(ms: number, happen: () => void) {
  const timer = setTimeout(() => {
    timers.delete(timer);
    happen();
  }, ms);
  timers.add(timer);
}

export interface User {
  guid: string;
  /** What the phone shows with every request. */
  token: string;
  tel: string;
  name: string;
  header: string;
  share_code: string;
  /** Members are at 5 or more, guests of the company at 0. It goes out as `user_type`. */
  level: number;
  isPartner?: boolean;
  /** With whose code the user has registered. When that account closes, the user goes to its own leader. */
  leader?: string;
  registered: number;
  /** The code of the city that the user has named when becoming a member. */
  city?: string;
  lastLogin: number;
  /** The merchant whose customer the user is. */
  merchant?: string;
  /** The digest of the login password, once there is one. */
  password?: string;
  /** The digest of the pay password, once there is one. */
  payPassword?: string;
  /** The WeChat account that logs in as this user. */
  openid?: string;
}

/** Both passwords of the demo accounts are 123456. */
const DEMO_PASSWORD = '9501d7758beb40c9b97f196967e66184e8e3014b7bc683617cea0255f25ad04c';

/** Who joins gets this level. */
export const MEMBER = 5;

const daysAgo = (days: number) => Date.now() - days * 86_400_000;

/** The people that a first look at the app needs; `accounts` says who they are. */
export const users = table<User>(() => [
  { guid: 'user-owner', token: 'token-owner', tel: '13800000001', name: '林知夏', header: 'head/linzhixia.png', share_code: '880001', level: MEMBER, password: DEMO_PASSWORD, payPassword: DEMO_PASSWORD, openid: 'wechat-owner', registered: daysAgo(400) },
  { guid: 'user-newcomer', token: 'token-newcomer', tel: '13800000002', name: '周小满', header: 'head/zhouxiaoman.png', share_code: '880002', level: 0, registered: daysAgo(0) },
  { guid: 'user-merchant', token: 'token-merchant', tel: '13800000003', name: '陈师傅', header: 'head/chenshifu.png', share_code: '880003', level: 4, isPartner: true, merchant: 'shop-1', password: DEMO_PASSWORD, payPassword: DEMO_PASSWORD, registered: daysAgo(640) },
  { guid: 'user-partner', token: 'token-partner', tel: '13800000004', name: '苏晴', header: 'head/suqing.png', share_code: '880004', level: MEMBER, isPartner: true, merchant: 'shop-2', password: DEMO_PASSWORD, payPassword: DEMO_PASSWORD, registered: daysAgo(730) },
].map(user => ({ ...user, lastLogin: Date.now() })));

/** What a user is to the company. */
export const roleOf = ({ isPartner, level }: User) => isPartner ? '合伙人' : level >= MEMBER ? '会员' : '用户';

export type Account = 'owner' | 'newcomer' | 'merchant' | 'partner';
/** The demo accounts: three cars and a full life, just registered, a partner who belongs to a shop, and one who brings the company its users. */
export const accounts: Record<Account, string> = { owner: 'user-owner', newcomer: 'user-newcomer', merchant: 'user-merchant', partner: 'user-partner' };
export const accountUser = (account: Account) => users.find(user => user.guid === accounts[account])!;

/** The codes that were sent by SMS, the newest first. */
export const messages = table<{ tel: string; code: string }>(() => []);
/** Whether this is the last code that went to the number. */
export const codeIsRight = (tel: string, code: string) => Boolean(code) && messages.find(message => message.tel === tel)?.code === code;
