import type { Banner, MerchantCustomerRecord } from '@/screens/shell/homes/requests';
import type { LaunchButton } from '@/widget/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { timeText } from './money';
import { vehiclesOf } from './vehicles';
import { accounts, table } from './world';

const banner = (title: string, banner_type: Banner['banner_type'], url: string): Banner => ({ title, banner: `banner/${title}.png`, banner_type, url });
const banners = [
  banner('冬季安心养车', 'URL', '/web/activity/winter.html'),
  banner('美车会员', 'PAGE', 'user-activity'),
  banner('推新福利月', 'HD', '/web/activity/new.html'),
  banner('邀请好友有礼', 'SHARE', '/web/activity/invite.html'),
];
const service = (id: number, fun_name: string, win_name: string, win_page: string, more: Partial<LaunchButton> = {}): LaunchButton =>
  ({ id, fun_name, fun_img: `fun/${fun_name}.png`, btn_type: 'PAGE', win_name, win_url: 'win', win_page, web_url: '-', is_login: 'YES', ...more });
const services = [
  service(1, '违章查询', 'carIllegalIndex', 'car-illegal-index'),
  service(2, '年审代办', 'carCheckYear', 'car-check-year'),
  service(3, '道路救援', 'userResque', 'user-resque'),
  service(4, '充电', 'cardian', 'cardian', { is_login: 'NO' }),
  service(5, '车辆估值', 'carValue', 'car-value-computed', { is_login: 'NO' }),
  service(6, '车主课堂', 'class', '-', { btn_type: 'URL', web_url: '/web/class.html', is_login: 'NO' }),
  service(7, '联系客服', 'callservice', '-', { btn_type: 'URL', is_login: 'NO' }),
  service(8, '我的车库', 'openCarInfo', 'public/pb-choose'),
];

const dayIn = (days: number) => timeText(-days).slice(0, 10);
/** What the merchant keeps of customers. */
export const customers = table<MerchantCustomerRecord>(() => [
  {
    id: '1', name: '赵一鸣', tel: '13811112222', car_guid: '', car_model: '大众 帕萨特', car_num: '川A6M25T', bx_com: '平安保险', bxcomtel: '95511', bx_start: dayIn(-345), bx_end: dayIn(20),
    is_bx_dq: 'YES', bx_dq_day: 20, by_km: '10000', yi_by_km: '8200', by_last: dayIn(-160), by_next: dayIn(25), is_by_dq: 'YES', by_dq_day: 25, jqx_ccs: 'YES', szx: 'YES', sjx: 'YES', csx: 'YES',
  },
  {
    id: '2', name: '孙莉', tel: '13833334444', car_guid: '', car_model: '丰田 凯美瑞', car_num: '川A90K7B', bx_com: '人保财险', bxcomtel: '95518', bx_start: dayIn(-100), bx_end: dayIn(265),
    is_bx_dq: 'NO', bx_dq_day: 265, by_km: '5000', yi_by_km: '1200', by_last: dayIn(-30), by_next: dayIn(150), is_by_dq: 'NO', by_dq_day: 150, jqx_ccs: 'YES',
  },
]);
/** Agents whose contract waits for their name. */
export const unsigned = table<{ user: string; info: Record<string, string> }>(() => []);

export const homes = {
  // The first request of all comes without a token.
  'App/init': ({ cityName, userGuid }) => ({
    daoqi: 'NO', server_tel: '400-8816-968', city_name: cityName || '成都市', pro_name: '四川省', city_code: 510100,
    banner: { count: banners.length, list: banners }, member: { user_type: userGuid === accounts.owner ? 5 : 1 }, ser_btn: services,
  }),
  'Partner/vtagent_need_sign': (_, { user }) => {
    const contract = unsigned.find(one => one.user === user?.guid);
    return contract ? { need_sign: 'YES', info: contract.info } : { need_sign: 'NO' };
  },
  'App/jiyou_tip': (_, { user }) => ({ is_tip: user && !vehiclesOf(user.guid).length && user.guid !== accounts.merchant ? 'YES' : 'NO' }),
  'Repair/is_tip_srb': (_, { user }) => user?.guid === accounts.newcomer ? refuse('加入互助') : {},
  'Custom/my_info': (_, { user }) => user?.guid === accounts.merchant && customers.length
    ? { is_luru: 'YES', data: { count: customers.length, list: customers } }
    : { is_luru: 'NO' },
} satisfies Partial<Answers<UserService>>;
