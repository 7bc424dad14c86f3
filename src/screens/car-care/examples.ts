import type { RepairShopRecord } from '@/widget/requests';
import type { Examples } from '../example-types';
import type { MerchantCustomerRecord } from '../shell/homes/requests';
import type { carCare } from './pages';
import type { PaintJob } from './paint/requests';
import type { WashSlot } from './wash/requests';

const paintJob: PaintJob & { user_guid: string } = { user_guid: 'user-owner', car_guid: 'car-1', postions: '前保险杠,左前车门,车顶', price_leave: 'NORMAL', face: 3.3, or_price: '1316.70', youhui: '263.34', pay_price: '1053.36' };
const shop: RepairShopRecord = {
  id: '1', guid: 'shop-1', business: '米洛养车·天府三街店', province: '四川省', city: '成都市', area: '武侯区', addr: '四川省成都市武侯区天府三街218号', phone: '028-85001001', worktime: '08:30-19:00', weektime: '09:00-18:00',
  image: 'shop/care-1.png,shop/care-1-2.png', hearimg: 'shop/care-1.png', project: '洗车,保养,轮胎', lon: '104.0736', lat: '30.5745', is_holder: 'YES', distance: '0.6',
};
const bareShop: RepairShopRecord = { ...shop, id: '8', guid: 'shop-8', business: '顺达汽配城', area: '双流区', addr: '四川省成都市双流区航空港大道126号', phone: '', image: '', hearimg: '', project: '维修,电瓶', distance: '' };

const customer: MerchantCustomerRecord = {
  id: '1', name: '赵一鸣', tel: '13811112222', idcard: '510107198803125512', car_guid: '', car_pro: '海澜', car_pro_sub: 'S8', car_model: 'S8', car_num: '川A6M25T', car_frame: 'LHL71808XKN012345', bx_com: '安途财险', bx_com_id: '',
  bx_start: '2026-01-13', bx_end: '2027-01-12', by_km: '10000', yi_by_km: '8200', by_last: '2026-07-16', by_next: '2027-01-17', jqx_ccs: 'YES', szx: 'YES', sjx: 'YES', ckx: 'YES', csx: 'YES', bjmp: 'YES', zxc: 'YES',
  bxcomtel: '', is_bx_dq: 'NO', bx_dq_day: 20, is_by_dq: 'NO', by_dq_day: 25,
};

const opener = { winName: 'root', frameName: '' };
const exampleDate = '2026-12-24';
const hours: WashSlot[] = [{ time: '9点', status: 'OUT' }, { time: '10点', status: 'NO' }, { time: '11点', status: 'YES' }, { time: '12点', status: 'YES' }];
const createHoursExample = (name: string) => ({ name, frame: 'tab' as const, param: { dateArr: hours, headerArr: exampleDate } });

export const carCareExamples: Examples<typeof carCare> = {
  'win-car-wash': { name: 'carWashServer', param: { name: 'carWashServer', page: 'car-wash-server-list', title: '上门洗车', data: {} } },
  'car-wash-server-list': { name: 'carWashServer', title: '上门洗车', data: {} },
  'car-wash-server-detail': { name: 'serverDetail', title: '套餐详情', data: { serId: 1, priceId: 11 } },
  'car-wash-yuyue': { name: 'washCarYuyue', title: '预约洗车', data: { ws_id: 1, price_id: 11 } },
  'car-wash-coupon': { name: 'washMyCoupon', title: '选择优惠券', data: { ...opener, type: 'BTN' } },
  'win-wash-location': { name: 'washCarLocation', param: { page: 'car-wash-location', title: '车辆位置' } },
  'car-wash-location': { title: '车辆位置' },
  'car-wash-search-addr-list': { name: 'searchAddr', frame: true, param: { list: [{ name: '环球中心', address: '武侯区天府大道北段1700号', lat: 30.57, lng: 104.06 }] } },
  'win-wash-time': { name: 'yuyueTime', param: { title: '预约时间', data: { myLng: 104.06, myLat: 30.57 } } },
  'car-wash-yuyue-time1': createHoursExample('washCarYuyueTime1'),
  'car-wash-yuyue-time2': createHoursExample('washCarYuyueTime2'),
  'car-wash-yuyue-time3': createHoursExample('washCarYuyueTime3'),
  'car-wash-yuyue-time4': createHoursExample('washCarYuyueTime4'),
  'car-wash-yuyue-time5': { name: 'washCarYuyueTime5', frame: 'tab', param: { dateArr: 'empty', headerArr: exampleDate } },
  'car-wash-paymoney': { name: 'carWashPay', title: '支付订单', data: { ...opener, orderNum: 'XC20268800' } },
  'car-wash-order-list': { name: 'carWashOrderList', title: '洗车订单', data: opener },
  'car-wash-order-info': { name: 'carWashOrderInfo', title: '洗车订单详情', data: { ...opener, orderNum: 'XC20268796' } },
  'car-wash-order-qx': { name: 'carWashQx', title: '订单详情', data: { ...opener, orderNum: 'XC20268793' } },
  'car-wash-order-evaluate': { name: 'washCarEvaluate', title: '评价', data: { ...opener, orderNum: 'XC20268796' } },
  'Car-paint': { name: 'car-paint', title: '车漆服务', data: {}, variants: { newcomer: { as: 'newcomer' } } },
  'Car-paint-face-conversion': { title: '标准面换算关系', data: {} },
  'Car-paint-pay': { name: 'car-paint-pay', title: '漆面订单', data: paintJob },
  'Car-paint-pays': {
    name: 'car-paint-pays', title: '漆面订单',
    data: { ...paintJob, order_num: 'PQ20268800', postions: '前保险杠', face: 1, or_price: '399.00', youhui: '100.00', pay_price: '299.00', free: '0', coupon_guid: '', coupon_name: '', goodsName: '标准喷漆:前保险杠' },
  },
  'Car-paint-order': { name: 'car-paint-order', title: '漆面订单', data: {}, variants: { none: { as: 'newcomer' } } },
  'Car-paint-detail': { name: 'car-paint-detail', title: '查看订单', data: { order_num: 'PQ20268799' }, variants: { open: { data: { order_num: 'PQ20268800' } }, used: { data: { order_num: 'PQ20268798' } } } },
  'wb-details': { name: 'wbIndex', title: '维修门店', data: {} },
  'wb-sign-up': { title: '门店招募', data: {} },
  'business-lists': { title: '门店列表', data: { data: [shop, bareShop] }, variants: { none: { data: { data: [] } } } },
  'business-lists-screen': { title: '门店列表', data: {} },
  'business-detail': { title: '门店详情', data: shop, variants: { bare: { data: bareShop } } },
  'business-all-comments': { title: '全部评论', data: { guid: 'shop-1' } },
  'business-carwash-evaluate': { title: '评价订单', data: { guid: 'coupon-YU20268815', coupon_name: '免单洗车券' } },
  'business-carwash-evalutedetail': { title: '评价详情', data: { guid: 'coupon-YU20268816' } },
  'Appointment-add': { as: 'merchant', title: '预约保养', data: {}, variants: { none: { as: 'owner' } } },
  'Appointment-details': { as: 'merchant', title: '预约详情', data: { id: '14' } },
  'yuyue-information-entry': { as: 'merchant', title: '信息录入', data: { biantype: 1, lu: 1 }, variants: { edit: { data: { ...customer, biantype: 2 } } } },
  'user_info': { as: 'merchant', title: '用户详情', data: customer },
  'yuyue-maintain-record': { as: 'merchant', title: '预约记录', data: {}, variants: { none: { as: 'owner' } } },
};
