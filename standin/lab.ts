/** The lab (实验室): an activity with a countdown. */
import { toDataURL } from 'qrcode';
import type { UserService, WashService } from '@/widget/script/url';
import { type Handlers, refuse } from './handlers';
import { SECOND_MS } from './times';
import { demoGuids, createResettableRows } from './world';

/**
 * These two rows count too, so the activity starts with 1280 + 2 = 1282 participants.
 */
const participants = createResettableRows<{ user: string }>(() => [
  { user: demoGuids.owner },
  { user: demoGuids.partner },
]);
/**
 * Lowest level that may join. Reading the activity's data takes only a login.
 */
const MERCHANT_LEVEL = 4;
const MINUTE_S = 60;
const DAY_S = 86_400;

/** End of the activity: soon for the demo partner. */
const endTimes = createResettableRows(() => [
  { user: demoGuids.partner, endsAt: Date.now() / SECOND_MS + 3 * MINUTE_S },
  { user: '', endsAt: Date.now() / SECOND_MS + 2.5 * DAY_S },
]);

export const labHandlers = {
  'Laboratory/joinActive': (_, { user }) => {
    if (!user || user.level < MERCHANT_LEVEL) return refuse('只有会员及以上身份才能参与此活动');
    // Joining again adds no second row, which would raise `user_num`, and still reports success.
    if (!participants.some(row => row.user === user.guid)) participants.push({ user: user.guid });
    return { msg: '参与成功' };
  },
  'Laboratory/getActiveInfo': (_, { user }) => {
    if (!user) return refuse('请先登录');
    // The first match wins, so the row without a user, which fits everybody, must stay last.
    // Because of it a row is always found.
    const end = endTimes.find(row => row.user === user.guid || !row.user)!;
    // Both times are whole seconds, so the countdown is `etime` minus `xt_time`.
    return {
      data: {
        name: '邀请好友，分享奖金',
        user_num: 1280 + participants.length,
        money_count: '50000',
        banner: 'pic/lab-pool.jpg',
        etime: Math.floor(end.endsAt),
        xt_time: Math.floor(Date.now() / SECOND_MS),
      },
    };
  },
  'App/getBanner': () => ({ banner: ['pic/month-1.jpg', 'pic/month-2.jpg'] }),
} satisfies Partial<Handlers<UserService>>;

export const invitationPictureHandlers = {
  'Service/img2': async ({ share_code }) => ({
    url: (await toDataURL(`邀请码${share_code}`, { width: 400 })).split(',')[1]!,
  }),
} satisfies Partial<Handlers<WashService>>;
