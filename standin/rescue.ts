/** Road rescue for a year (道路救援). */
import type { RescueType } from '@/screens/vehicles/rescue/requests';
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from './handlers';
import { calculateBalance, findBill, prepareBill } from './money';
import { demoGuids, createResettableRows, type User } from './world';

/** A year of road rescue; `car` and `activatedAt` are set once it is activated. */
interface RescuePlan {
  guid: string;
  user: string;
  order: string;
  car?: { car_num: string; user_name: string; mobile: string; id_card: string };
  activatedAt?: number;
}
const rescueRights = createResettableRows<RescuePlan>(() => [
  {
    guid: 'rights-1',
    user: demoGuids.owner,
    order: '',
    car: { car_num: '川A8Z66K', user_name: '林知夏', mobile: '13800000001', id_card: '510104199203151220' },
    activatedAt: Date.now(),
  },
  { guid: 'rights-2', user: demoGuids.owner, order: '' },
  { guid: 'rights-3', user: demoGuids.merchant, order: '' },
]);
const getRescuePlans = (user?: User) => rescueRights.filter(right => right.user === user?.guid);
const getActivePlans = (user?: User) =>
  getRescuePlans(user).flatMap(({ guid, car, activatedAt = 0 }) => (car ? [{ guid, activatedAt, ...car }] : []));
/** How long a plan lasts. */
const YEAR_MS = 365 * 24 * 60 * 60 * 1000;

export const rescueCalls = createResettableRows<{
  user: string;
  car_num: string;
  service: string;
  address: string;
  lng: string;
  lat: string;
}>(() => []);

/** Gives the user a year of rescue, for a car to be named later. */
export const giveYearOfRescue = (user: User, order: string) => {
  rescueRights.push({ guid: `rights-${order}`, user: user.guid, order });
};

const PRICE_YUAN = '99.00';
const services = ['紧急修理', '电瓶充电', '更换备胎', '应急送油加水', '提供交通事故信息咨询服务', '专业车辆拖带50公里'];
const types: RescueType[] = ['拖车牵引', '电瓶充电', '更换备胎', '送油加水', '现场抢修'].map((name, i) => ({
  id: String(i + 1),
  name,
}));
const refuseWithoutRescue = () => refuse('您还没有购买道路救援服务');

export const rescueHandlers = {
  'Nsas/getServiceList': (_, { user }) => {
    const ownRights = getRescuePlans(user);
    if (!ownRights.length) return refuseWithoutRescue();
    return {
      data: ownRights.map(({ guid, car }) => ({
        rights_guid: guid,
        is_used: car ? ('YES' as const) : ('NO' as const),
        order_name: '非事故道路救援',
        description: '服务期限一年，激活后24小时生效',
        car_info: car,
      })),
    };
  },
  'Nsas/getNsasInfo': (_, { user }) => ({
    mjin: calculateBalance(user, 'wallet').toFixed(2),
    order_money: PRICE_YUAN,
    pay_ment: PRICE_YUAN,
    nsas_info: '全国非事故道路救援，一年内不限次数',
    service: services.map(name => ({ name })),
  }),
  'Nsas/getOrder': ({ pay_type }, { user }) => {
    if (!user) return refuse('请先登录');
    return prepareBill(user, { amount: PRICE_YUAN, name: '道路救援服务', goodsCode: 'JY' }, pay_type);
  },
  'Nsas/orderPay': ({ order_num }, { user }) => {
    const findRight = () => getRescuePlans(user).find(({ order }) => order && order === order_num);
    const bill = findBill(order_num);
    if (user && bill?.isPaid && bill.user === user.guid && !findRight()) giveYearOfRescue(user, order_num);
    const right = findRight();
    return right ? { data: { rights_guid: right.guid } } : refuse('订单未支付');
  },
  'Nsas/joinList': ({ rights_guid, car_num, user_name, mobile, id_card }, { user }) => {
    const right = getRescuePlans(user).find(({ guid }) => guid === rights_guid);
    if (!right) return refuseWithoutRescue();
    if (right.car) return refuse('该服务已激活');
    if (getRescuePlans(user).some(({ car }) => car?.car_num === car_num))
      return { ...refuse('激活失败'), data: { msg: '该车辆已有生效的救援服务' } };
    right.car = { car_num, user_name, mobile, id_card };
    right.activatedAt = Date.now();
    return { msg: '激活成功，24小时后生效' };
  },
  'Nsas/getCarList': (_, { user }) => ({
    data: getActivePlans(user).map(({ guid, car_num, mobile }) => ({
      car_num,
      rights_guid: guid,
      mobile,
      card_code: `NS${guid.slice(-6)}`,
    })),
  }),
  'Nsas/getType': () => ({ data: types }),
  'Nsas/sendInfo': ({ rights_guid, service_id, address, lng, lat }, { user }) => {
    const car = getActivePlans(user).find(({ guid }) => guid === rights_guid);
    if (!user || !car) return refuseWithoutRescue();
    if (Date.now() - car.activatedAt > YEAR_MS) return refuse('您的道路救援服务已到期');
    rescueCalls.push({
      user: user.guid,
      car_num: car.car_num,
      service: types.find(({ id }) => id === service_id)?.name ?? '',
      address,
      lng,
      lat,
    });
    return {};
  },
} satisfies Partial<Handlers<UserService>>;
