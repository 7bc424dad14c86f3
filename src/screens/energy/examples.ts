import type { Examples } from '../example-types';
import type { energy } from './pages';

const station = {
  gasId: 'GS1004',
  gasName: '中国石油锦江加油站',
  gasAddress: '武侯区科华南路9号',
  gasAddressLongitude: 104.07,
  gasAddressLatitude: 30.58,
  lon: 104.07,
  lat: 30.58,
  km: 1.7,
  gasType: 1,
  oilPriceList: [{ oilNo: 92, oilName: '92#', priceOfficial: 7.68, priceYfq: 6.99 }],
};
const order = {
  orderId: 'YF2026100201',
  orderTime: '2026-12-20 09:12:31',
  payTime: '2026-12-20 09:13:02',
  gasName: '中国石化剑南加油站',
  province: '四川省',
  city: '成都市',
  county: '武侯区',
  oilNo: '95#',
  gunNo: 2,
  litre: '36.54',
  amountPay: '283.56',
  amountDiscounts: '16.44',
  couponId: '',
  payType: '微信支付',
  orderStatusName: '已支付',
};

const here = { lon: 104.0668, lat: 30.5728 };
const stationParam = { stationid: 'CD100', lonlat: '104.0668,30.5728' };

export const energyExamples: Examples<typeof energy> = {
  addOil: { title: '加油', data: {} },
  'gas-station-details': {
    name: 'gas_station_details',
    param: { props: JSON.stringify(station), addr: '{"lon":104.0668,"lat":30.5728}', oilNumber: '92#' },
  },
  'addoil-loadwin': {
    param: {
      name: 'ppp',
      title: '加油支付',
      page: '/fuelpay/redirection/todo?authCode=example&gasId=GS1004&gunNo=2',
    },
  },
  'addoil-payment': { param: {} },
  'addoil-orders': { param: { data: { orders_num: 1 } }, variants: { empty: { as: 'newcomer' } } },
  'order-details': { param: { props: order } },
  'addoil-quotalist': {
    title: '加油额度',
    data: {
      money: '500.00',
      list: [
        { orderTime: '2026-12-20 09:12:31', orderId: 'YF2026100201', amountPay: '120.00' },
        { orderTime: '2026-11-29 18:40:05', orderId: 'YF2026100204', amountPay: '85.50' },
      ],
    },
    variants: { empty: { data: { money: '0.00' } } },
  },
  'addoil-like': { param: {} },
  'addoil-help': { param: {} },
  cardian: { title: '一键充电', data: {} },
  'charge-info': { title: '充电站详情', data: stationParam },
  charge_title_frame: { name: 'chargeFrame', frame: 'tab', param: stationParam },
  charge: { title: '一键充电', data: { content: 'CD-1001' } },
  'charge-order': { title: '充电订单', data: {} },
  'drive-nagative': { name: 'driveNagative', title: '导航', data: { ...here, index: 0 } },
  'public/searchFrm': { title: '导航搜索栏', data: { city: '成都市' } },
  demoq: { title: '导航' },
  'drive-nearby': { name: 'driveNearby', title: '附近', data: here },
  'drive-sos': { name: 'driveSos', title: '快速救援' },
  'drive-taxi': { name: 'driveTaxi', title: '网约车', data: 0 },
  'public/drive-index-footernav': { name: 'footerNav', frame: 'tab', param: { data: here } },
  'index-frame5': { title: '充值', data: {}, variants: { newcomer: { as: 'newcomer' } } },
};
