import type { EtcBanner } from '@/screens/dashcam/etc/requests';
import type { DashcamCloud, UserService } from '@/widget/script/url';
import { type Answers, refuse } from '../answers';
import { storage } from '../storage';
import { table } from '../world';
import { ownDashcam, tolls } from './world';

const notYours = () => refuse('没有找到这台记录仪');

export const tollAnswers = {
  'Device/etcDeductionRecord': ({ eye_device_id, offset, limit }, { user }) => {
    if (!ownDashcam(user, eye_device_id)) return notYours();
    return { rows: tolls.filter(toll => toll.eye_device_id === eye_device_id).slice(Number(offset), Number(offset) + Number(limit)) };
  },
  'DELETE Device/etcDeductionRecord': ({ eye_device_id, request_id }, { user }) => {
    if (!ownDashcam(user, eye_device_id)) return notYours();
    const ids = request_id.split(',');
    const left = tolls.filter(toll => toll.eye_device_id !== eye_device_id || !ids.includes(toll.request_id));
    if (tolls.splice(0, tolls.length, ...left).length === left.length) return refuse('没有找到该扣费记录');
    return {};
  },
} satisfies Partial<Answers<DashcamCloud>>;

const banner = (title: string, more: Partial<EtcBanner>): EtcBanner =>
  ({ title, banner: `/picture/banner/${title}.png`, is_login: 'NO', type: 'PAGE', fun_name: '', win_name: 'win', page: '', url: '', ...more });
const banners = [
  banner('ETC返现', { is_login: 'YES', fun_name: 'etc-services', page: 'etc-services' }),
  banner('激活ETC', { fun_name: 'vtl-Activate-etc', page: 'vtl-Activate-etc' }),
  banner('ETC办理流程', { type: 'URL', fun_name: 'web', win_name: 'win-web', url: '/web/company/etc_guide.html' }),
];

/** The screenshots that users have sent last. */
const proofs = table<{ user: string; etc: string }>(() => []);
/** Nothing can be read in a smaller picture. */
const READABLE_BYTES = 1000;
const isReadable = (user: string, name = '') => (storage.get(`REPAIR/${user}/${name}`)?.size ?? 0) >= READABLE_BYTES;

export const etcServices = {
  'App/etcBanner': () => banners,
  'Custom/sel_img': (_, { user }) => {
    if (!user) return refuse('请先登录');
    const etc = proofs.findLast(proof => proof.user === user.guid)?.etc ?? '';
    return { etc, xsz1: '', xsz2: '', etc_btn: isReadable(user.guid, etc) ? 'NO' : 'YES' };
  },
  'Custom/upl_img': ({ etc }, { user }) => {
    if (!user) return refuse('请先登录');
    proofs.push({ user: user.guid, etc });
    return {};
  },
} satisfies Partial<Answers<UserService>>;
