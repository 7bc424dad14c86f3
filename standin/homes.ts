import type { MerchantCustomerRecord } from '@/screens/shell/homes/requests';
import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { homeBanners, homeButtons } from './launch';
import { timeText } from './money';
import { vehiclesOf } from './vehicles';
import { accounts, table, users } from './world';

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

export const homes = {
  // The first request of all comes without a token.
  'App/init': ({ cityName, userGuid }) => ({
    daoqi: 'NO', server_tel: '400-8816-968', city_name: cityName || '成都市', pro_name: '四川省', city_code: 510100,
    banner: { count: homeBanners(userGuid).length, list: homeBanners(userGuid) }, member: { user_type: users.find(user => user.guid === userGuid)?.level ?? 0 }, ser_btn: homeButtons(userGuid),
  }),
  'App/jiyou_tip': (_, { user }) => ({ is_tip: user && !vehiclesOf(user.guid).length && user.guid !== accounts.merchant ? 'YES' : 'NO' }),
  'Repair/is_tip_srb': (_, { user }) => user?.guid === accounts.newcomer ? refuse('加入互助') : {},
  'Custom/my_info': (_, { user }) => user?.guid === accounts.merchant && customers.length
    ? { is_luru: 'YES', data: { count: customers.length, list: customers } }
    : { is_luru: 'NO' },
} satisfies Partial<Answers<UserService>>;
