import type { DashcamBanner } from '@/screens/dashcam/home/requests';
import type { UserService } from '@/widget/script/url';
import type { Answers } from '../answers';
import { balance } from '../money';
import { DAY_MS, ownDashcam } from './world';

const nowhere = { url: '', winname: '', pagename: '', page: '', fun_name: '' };
/** Under the messages of the home panel. */
const banners: DashcamBanner[] = [
  { ...nowhere, title: '认识Vantrel', banner: 'banner/认识Vantrel.png', banner_type: 'FUN', fun_name: 'Learn_more' },
  { ...nowhere, title: '行车记录仪使用指南', banner: 'banner/记录仪使用指南.png', banner_type: 'URL', url: '/web/dashcam/guide.html' },
];

const steps = ['插入SIM卡', '接通电源', '连接热点', '绑定车辆', '查看实时画面', '设置电子围栏'];
const vtczjs = { count: steps.length, list: steps.map((step, i) => `guide/${i + 1}-${step}.png`) };
/** So many days before the service ends its owner is told. */
const SOON_DAYS = 15;
const dayOf = (time: number) => new Date(time).toISOString().slice(0, 10);

/** What the user service knows of dashcams. */
export const dashcamServices = {
  'App/getIni': (_, { user }) => ({ token_change: 'NO', token: user?.token ?? null, vantrel: { list: banners } }),
  'Custom/vt_recharge': ({ eye_device_id }, { user }) => {
    const bound = ownDashcam(user, eye_device_id ?? '')?.bound;
    const days = bound && Math.ceil((bound.paidUntil - Date.now()) / DAY_MS);
    return {
      data: {
        user_zova_money: balance(user, 'wallet').toFixed(2), vtczjs,
        bind_day: bound ? Math.floor((Date.now() - bound.since) / DAY_MS) : 0,
        service_expire_time: bound ? dayOf(bound.paidUntil) : '0000-00-00', service_expire_day: days ?? 0,
        is_tip: days !== undefined && days <= SOON_DAYS ? 'YES' : 'NO',
        tip_msg: bound ? '服务到期后，停车看管、实时画面和电子围栏将<strong>暂停使用</strong>' : '绑定后即可使用停车看管、实时画面和电子围栏，<strong>首年免服务费</strong>',
      },
    };
  },
} satisfies Partial<Answers<UserService>>;
