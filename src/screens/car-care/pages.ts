import type { Examples } from '../examples';

const dayTimes = () => import('./wash/day-times.vue');

export const carCare = {
  'win-car-wash': () => import('./wash/win-car-wash.vue'),
  'car-wash-server-list': () => import('./wash/car-wash-server-list.vue'),
  'car-wash-server-detail': () => import('./wash/car-wash-server-detail.vue'),
  'car-wash-yuyue': () => import('./wash/car-wash-yuyue.vue'),
  'car-wash-coupon': () => import('./wash/car-wash-coupon.vue'),
  'win-wash-location': () => import('./wash/win-wash-location.vue'),
  'car-wash-location': () => import('./wash/car-wash-location.vue'),
  'car-wash-search-addr-list': () => import('./wash/car-wash-search-addr-list.vue'),
  'win-wash-time': () => import('./wash/win-wash-time.vue'),
  'car-wash-yuyue-time1': dayTimes,
  'car-wash-yuyue-time2': dayTimes,
  'car-wash-yuyue-time3': dayTimes,
  'car-wash-yuyue-time4': dayTimes,
  'car-wash-yuyue-time5': dayTimes,
  'car-wash-paymoney': () => import('./wash/car-wash-paymoney.vue'),
  'car-wash-order-list': () => import('./wash/car-wash-order-list.vue'),
  'car-wash-order-info': () => import('./wash/car-wash-order-info.vue'),
  'car-wash-order-qx': () => import('./wash/car-wash-order-qx.vue'),
  'car-wash-order-evaluate': () => import('./wash/car-wash-order-evaluate.vue'),
};

const washer = { winName: 'root', frameName: '' };
const tomorrow = '2026-12-24';
const hours = [{ time: '9点', status: 'OUT' }, { time: '10点', status: 'NO' }, { time: '11点', status: 'YES' }, { time: '12点', status: 'YES' }];
const hoursOf = (name: string) => ({ name, frame: 'tab' as const, param: { dateArr: hours, headerArr: tomorrow } });

export const carCareExamples: Examples<typeof carCare> = {
  'win-car-wash': { name: 'carWashServer', param: { name: 'carWashServer', page: 'car-wash-server-list', title: '上门洗车', data: {} } },
  'car-wash-server-list': { name: 'carWashServer', title: '上门洗车', data: {} },
  'car-wash-server-detail': { name: 'serverDetail', title: '套餐详情', data: { serId: 1, priceId: 11 } },
  'car-wash-yuyue': { name: 'washCarYuyue', title: '预约洗车', data: { ws_id: 1, price_id: 11 } },
  'car-wash-coupon': { name: 'washMyCoupon', title: '选择优惠券', data: { ...washer, type: 'BTN' } },
  'win-wash-location': { name: 'washCarLocation', param: { page: 'car-wash-location', title: '车辆位置' } },
  'car-wash-location': { title: '车辆位置' },
  'car-wash-search-addr-list': { name: 'searchAddr', frame: true, param: { list: [{ name: '环球中心', address: '武侯区天府大道北段1700号', lat: 30.57, lng: 104.06 }] } },
  'win-wash-time': { name: 'yuyueTime', param: { page: 'yuyueTime', title: '预约时间', data: { myLng: 104.06, myLat: 30.57 } } },
  'car-wash-yuyue-time1': hoursOf('washCarYuyueTime1'),
  'car-wash-yuyue-time2': hoursOf('washCarYuyueTime2'),
  'car-wash-yuyue-time3': hoursOf('washCarYuyueTime3'),
  'car-wash-yuyue-time4': hoursOf('washCarYuyueTime4'),
  'car-wash-yuyue-time5': { name: 'washCarYuyueTime5', frame: 'tab', param: { dateArr: 'empty', headerArr: tomorrow } },
  'car-wash-paymoney': { name: 'carWashPay', title: '支付订单', data: { ...washer, orderNum: 'XC20268800' } },
  'car-wash-order-list': { name: 'carWashOrderList', title: '洗车订单', data: washer },
  'car-wash-order-info': { name: 'carWashOrderInfo', title: '洗车订单详情', data: { ...washer, orderNum: 'XC20268796' } },
  'car-wash-order-qx': { name: 'carWashQx', title: '订单详情', data: { ...washer, orderNum: 'XC20268793' } },
  'car-wash-order-evaluate': { name: 'washCarEvaluate', title: '评价', data: { ...washer, orderNum: 'XC20268796' } },
};
