import type { UserService, WashService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { drawPicture } from './pictures';
import { accounts, table } from './world';

const joined = table<{ user: string }>(() => [{ user: accounts.owner }, { user: accounts.partner }]);
const MERCHANT = 4;
const SECOND_MS = 1000, MINUTE = 60, DAY = 86_400;

/** For the partner the activity ends within minutes. */
const ends = table(() => [{ user: accounts.partner, at: Date.now() / SECOND_MS + 3 * MINUTE }, { user: '', at: Date.now() / SECOND_MS + 2.5 * DAY }]);

export const labAnswers = {
  'Laboratory/joinActive': (_, { user }) => {
    if (!user || user.level < MERCHANT) return refuse('只有会员及以上身份才能参与此活动');
    if (!joined.some(row => row.user === user.guid)) joined.push({ user: user.guid });
    return { msg: '参与成功' };
  },
  'Laboratory/getActiveInfo': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const end = ends.find(row => row.user === user.guid || !row.user)!;
    return { data: { name: '邀请好友，分享奖金', user_num: 1280 + joined.length, money_count: '50000', banner: 'pic/lab-2.jpg', etime: Math.floor(end.at), xt_time: Math.floor(Date.now() / SECOND_MS) } };
  },
  'App/getBanner': () => ({ banner: ['pic/month-1.jpg', 'pic/month-2.jpg'] }),
} satisfies Partial<Answers<UserService>>;

export const invitationPicture = {
  'Service/img2': ({ share_code }) => ({ url: Buffer.from(drawPicture(`pic/邀请码${share_code}.jpg`)).toString('base64') }),
} satisfies Partial<Answers<WashService>>;
