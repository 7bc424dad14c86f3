/** Tolls that the dashcam pays by itself (ETC). */
import type { EtcBanner } from '@/screens/dashcam/etc/requests';
import type { DashcamCloud, UserService } from '@/widget/script/url';
import { registerPendingDecisions } from '../decisions';
import { type Handlers, refuse } from '../handlers';
import { sendToInbox } from '../inbox';
import { addMovement, getMovements } from '../money';
import { uploadedFiles } from '../storage';
import { createResettableRows, users } from '../world';
import { findOwnDashcam, tolls } from './devices';

const refuseUnknownDashcam = () => refuse('没有找到这台记录仪');

export const tollHandlers = {
  'Device/etcDeductionRecord': ({ eye_device_id, offset, limit }, { user }) => {
    if (!findOwnDashcam(user, eye_device_id)) return refuseUnknownDashcam();
    return {
      rows: tolls
        .filter(toll => toll.eye_device_id === eye_device_id)
        .slice(Number(offset), Number(offset) + Number(limit)),
    };
  },
  'DELETE Device/etcDeductionRecord': ({ eye_device_id, request_id }, { user }) => {
    if (!findOwnDashcam(user, eye_device_id)) return refuseUnknownDashcam();
    const ids = request_id.split(',');
    const remaining = tolls.filter(toll => toll.eye_device_id !== eye_device_id || !ids.includes(toll.request_id));
    if (tolls.splice(0, tolls.length, ...remaining).length === remaining.length) return refuse('没有找到该扣费记录');
    return {};
  },
} satisfies Partial<Handlers<DashcamCloud>>;

const createBanner = (title: string, more: Partial<EtcBanner>): EtcBanner => ({
  title,
  banner: `/picture/banner/${title}.png`,
  is_login: 'NO',
  type: 'PAGE',
  fun_name: '',
  win_name: 'win',
  page: '',
  url: '',
  ...more,
});
const banners = [
  createBanner('ETC返现', { is_login: 'YES', fun_name: 'etc-services', page: 'etc-services' }),
  createBanner('激活ETC', { fun_name: 'vtl-Activate-etc', page: 'vtl-Activate-etc' }),
  createBanner('ETC办理流程', {
    type: 'URL',
    fun_name: 'web',
    win_name: 'win-web',
    url: '/web/company/etc_guide.html',
  }),
];

/** Uploaded ETC screenshots, the latest last. */
const screenshots = createResettableRows<{ user: string; etc: string }>(() => []);
/** Smaller pictures count as unreadable. */
const MIN_PICTURE_BYTES = 1000;
const isReadable = (user: string, name = '') =>
  (uploadedFiles.get(`REPAIR/${user}/${name}`)?.size ?? 0) >= MIN_PICTURE_BYTES;

const findScreenshot = (user: string) => screenshots.findLast(screenshot => screenshot.user === user)?.etc ?? '';

const CASHBACK = 'ETC返现';
const CASHBACK_YUAN = 50;
/** Each user gets the cashback once. */
registerPendingDecisions(CASHBACK, () =>
  users
    .filter(
      user =>
        isReadable(user.guid, findScreenshot(user.guid)) &&
        !getMovements(user, 'wallet').some(({ tip }) => tip === CASHBACK),
    )
    .map(user => ({
      id: user.guid,
      title: user.name,
      details: [`返现${CASHBACK_YUAN}元`],
      pictures: [`REPAIR/${user.guid}/${findScreenshot(user.guid)}`],
      buttons: [
        {
          label: '存入钱包',
          act() {
            addMovement(user, 'wallet', 'IN', CASHBACK_YUAN, CASHBACK);
            sendToInbox(user.guid, `${CASHBACK}${CASHBACK_YUAN}元已存入钱包。`);
          },
        },
      ],
    })),
);

export const etcHandlers = {
  'App/etcBanner': () => banners,
  'Custom/sel_img': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const etc = findScreenshot(user.guid);
    return { etc, xsz1: '', xsz2: '', etc_btn: isReadable(user.guid, etc) ? 'NO' : 'YES' };
  },
  'Custom/upl_img': ({ etc }, { user }) => {
    if (!user) return refuse('请先登录');
    screenshots.push({ user: user.guid, etc });
    return {};
  },
} satisfies Partial<Handlers<UserService>>;
