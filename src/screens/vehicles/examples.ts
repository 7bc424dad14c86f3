/*
 * Builds sample data for opening the vehicle pages: window names, titles, the data a page receives
 * and variants of it. The records at the top describe a car, its device, two violations, an
 * inspection and a trip, and the table at the end reuses them, so that related pages show the same
 * things. A change to a record therefore reaches all entries built on it. Registration and trip
 * dates are counted back from the moment the module loads, so the car keeps its age on any day,
 * while violations and orders carry fixed dates.
 */
import { formatDate } from '@/widget/script/dates';
import type { VehicleRecord } from '@/widget/vehicle';
import type { Examples } from '../example-types';
import type { vehicles } from './pages';
import { PAYMENT_PERIOD_MS, type ViolationRecord } from './violations/requests';

/**
 * Steps back in days of 24 hours: 221 gives now minus 221 × 86,400,000 ms, formatted with
 * `DATENO`. A larger number is an earlier date.
 */
const getDateDaysAgo = (days: number) => formatDate(Date.now() - days * 86_400_000, 'DATENO');
/**
 * Spread into the data of pages such as `car-info-modify` and `car-use-coupon`, next to their own
 * fields, but passed whole as `formPage` in `car-illegal-pay`.
 */
const opener = { winName: 'root', frameName: '' };
/**
 * `reg_time` lies 1682 days back, about 4.6 years, and `fz_time` two days after it. `inspection`
 * takes its `registerDate` from here, so another registration age needs another `checkDate` there.
 * Several entries write `car-1` out as a literal, so changing `car_guid` here alone would make the
 * examples speak of different cars.
 */
const car = {
  car_guid: 'car-1',
  car_num: '川A8Z66K',
  car_pro: '远途',
  car_model: '远途牌YT6470',
  owner: '林知夏',
  owner_idcard: '510104199203151220',
  engine_num: 'E4T15B20883',
  frame_num: 'LYT64708XN1006621',
  reg_time: getDateDaysAgo(1682),
  fz_time: getDateDaysAgo(1680),
  authimg: '',
  authimg2: '',
};

/**
 * `obd` holds no device number here; `carWithDevice` copies the record and fills one in. Variants
 * copy it too: `car-illegal-record` changes `car_guid` to `car-2`, and `car-year-check` moves
 * `reg_time` to 400 or 6873 days ago, about 1.1 and 18.8 years.
 */
const carRecord: VehicleRecord = {
  ...car,
  id: '1',
  car_pro_sub: 'M7',
  pro_logo: 'brand/远途.png',
  car_auth: 'YES',
  obd: 'NO',
  route: '0',
  wz: '0',
  danger: '0',
};
/**
 * The case that can be handled: `CanProcess` is 1. The variant `blocked` of `car-illegal-result`
 * copies the record with 0 and gives the reason in `CanprocessMsg`.
 */
const violation: ViolationRecord = {
  SecondaryUniqueCode: 'WZ-1',
  Reason: '驾驶机动车违反禁止标线指示',
  Time: '2026-12-11 08:12:00',
  Location: '人民南路四段与天府大道交叉口',
  LocationName: '成都市',
  Locationid: '5101',
  count: 200,
  Degree: 1,
  DataSourceID: '51',
  RecordType: '实时数据',
  CanProcess: 1,
  CanprocessMsg: '',
};
/**
 * The second entry overrides the code, the reason and `Degree` and inherits the rest, including
 * `count` 200. `car-add-info` passes this list together with the codes `WZ-1` and `WZ-3`, so a
 * code changed here must change there. `Degree` adds up to 1 + 6 = 7, the same as `degree` in the
 * data of `car-illegal-pay`.
 */
const violations = [
  violation,
  {
    ...violation,
    SecondaryUniqueCode: 'WZ-3',
    Reason: '驾驶机动车在高速公路上行驶超过规定时速20%以上未达到50%',
    Degree: 6,
  },
];

/**
 * The default needs no test at a station: `nj_type` is 1 and `transact_type` isn't 7, the value of
 * `STATION_TEST`. The variant `onLine` of `car-year-order` sets them to 2 and 7 together, along
 * with the city. `checkDate` falls 1682 - 221 = 1461 days after registration, which is four years
 * with one leap day.
 */
const inspection = {
  car_num: '川A8Z66K',
  carguid: 'car-1',
  registerDate: car.reg_time,
  checkDate: getDateDaysAgo(221),
  nj_type: 1,
  transact_type: 1,
  cityName: '成都市',
  cityRegion: '',
  name: '成都市',
  code: '510100',
};

/**
 * Shared by `carWithDevice`, the trip's `route_id` and entries such as `flow-recharge`, so that
 * they mean the same device; `obd-flow-pay` uses another number.
 */
const obd = '860411082301';
const carWithDevice = { ...carRecord, obd };
/** Start of yesterday's trip. */
const yesterday = new Date(Date.now() - 86_400_000).setHours(0, 15, 0, 0);
/**
 * The texts and the timestamps state the same times and have to be changed together: `yesterday`
 * is 00:15 local time in milliseconds, and adding 25 × 60,000 gives 00:40. `drive-line` and
 * `drive-action` receive the whole trip as `date`.
 */
const trip = {
  route_id: `${obd}-0`,
  fir_t: '00:15',
  die_t: '00:40',
  fir_time: String(yesterday),
  die_time: String(yesterday + 25 * 60_000),
  miles: 15300,
  acc: [],
};

/**
 * Keys are page names and `name` is the window's, spelled independently: `car-oil-order-info`
 * opens as `carOilOrderOnfo`. `win-resque` names the page to show inside it in `param`, where
 * other entries have `title` and `data`. Variants that change the data restate the whole object,
 * often by spreading a shared record; others set only `as`.
 */
export const vehiclesExamples: Examples<typeof vehicles> = {
  'car-centra': { name: 'carCentra', title: '车辆中心' },
  'car-info': { name: 'carInfo', title: '车辆信息', data: 'car-1' },
  'car-info-modify': { name: 'carInfoModify', title: '编辑车辆信息', data: { ...carRecord, ...opener } },
  'car-auth': { name: 'carAuth', title: '车辆认证', data: { car_num: '川B5K718', car_pro: '安行', car_guid: 'car-3' } },
  'car-more': { name: 'carMore', title: '更多服务', data: { cityName: '成都市' } },
  'car-limited-drive': { name: 'carLimitedDrive', title: '车辆限行', data: { cityName: '成都市' } },
  'car-limited-drive-result': {
    name: 'carLimitedDriveResult',
    title: '限行查询结果',
    data: { city: '成都', date: '2026-12-23' },
    variants: { none: { data: { city: '昆明', date: '2026-12-23' } } },
  },
  'car-check-grade': { name: 'carCheckGrade', title: '驾照查分' },
  'car-result-grade': {
    name: 'carResultGrade',
    title: '驾照查分结果',
    data: { licensenumber: '510104199203151220', licenseid: '510100668812' },
  },
  'car-value-computed': { name: 'carValue', title: '车辆估值' },
  'car-value-report': {
    name: 'carValueReport',
    title: '爱车估值结果',
    data: {
      trimid: '远途 M7/1',
      mileage: '42000',
      date: '2022-05-18',
      cityid: '101',
      cityName: '四川省成都市',
      colorid: 1,
      colorname: '白色',
      bancar: '远途 M7',
      carname: '远途 M7 2022款 1.5T 自动 豪华版',
    },
  },
  'public/car-valuation-brand': { name: 'carValuationBrand', title: '车辆车型', data: opener },
  'public/car-valuation-info': {
    name: 'carValuationInfo',
    title: '选择车系',
    data: { ...opener, makeId: '远途', carName: '远途' },
  },
  'win-resque': {
    name: 'userResque',
    param: { name: 'userResque', page: 'user-resque', title: '道路救援' },
    variants: { newcomer: { as: 'newcomer' }, bought: { as: 'merchant' } },
  },
  'user-resque': { name: 'userResque', title: '道路救援' },
  'user-resque-services': { name: 'serList', title: '已购买服务', variants: { none: { as: 'newcomer' } } },
  'user-resque-buy': { name: 'userResqueBuy', title: '道路救援' },
  'user-resque-pay': { name: 'resquePay', title: '购买道路救援' },
  'user-resque-contract': { name: 'contract', title: '技术服务协议' },
  'user-resque-intro': { name: 'resqueIntro', title: '道路救援' },
  'user-resque-doresque': {
    name: 'callResque',
    frame: true,
    param: { data: { orderNum: '' } },
    variants: { none: { as: 'newcomer' } },
  },
  'public/car-active': { name: 'carActive', frame: true, param: { data: { orderNum: '' } } },
  'car-illegal-index': { name: 'carIllegalIndex', title: '违章代缴' },
  'car-choose': { name: 'carChoose', title: '违章查询' },
  'car-illegal-record': {
    name: 'carIllegalRecord',
    title: '违章查询结果',
    data: carRecord,
    variants: { clean: { data: { ...carRecord, car_guid: 'car-2' } } },
  },
  'car-illegal-result': {
    name: 'carIllegalResult',
    title: '违章详情',
    data: { car: carRecord, records: violation },
    variants: {
      blocked: {
        data: {
          car: carRecord,
          records: { ...violation, CanProcess: 0, CanprocessMsg: '该违章需要车主本人到交管部门处理' },
        },
      },
    },
  },
  'car-illegal-notice': { name: 'carIllegalNotice', title: '违章代缴服务须知', data: { type: 'illegal' } },
  'car-acting-capture': { name: 'carActingCapture', title: '违章代缴', data: { car: carRecord, records: violations } },
  'car-add-info': {
    name: 'carAddInfo',
    title: '补充资料',
    data: { car: carRecord, records: ['WZ-1', 'WZ-3'], wzList: violations },
  },
  'car-illegal-pay': {
    name: 'carIllegalPay',
    title: '违章代缴支付',
    data: {
      carNum: '川A8Z66K',
      things: [],
      deadline: Date.now() + PAYMENT_PERIOD_MS,
      formPage: opener,
      wzdata: {
        order_num: 'CW20269000',
        cr_time: '2026-12-23 10:20:00',
        degree: 7,
        OrderTotal: '470.00',
        preOrderTotal: '450.00',
        wz_details: {
          0: {
            wz_sroce: 1,
            wz_price: 200,
            wz_reason: '驾驶机动车违反禁止标线指示',
            wz_cityname: '成都市',
            wz_addr: '人民南路四段',
            wz_cooperpoundge: '20.00',
          },
        },
      },
    },
  },
  'car-check-year': { name: 'carCheckYear', title: '年审代办' },
  'car-year-strategy': { name: 'carYearStrategy', title: '年检攻略' },
  'car-year-transact': { name: 'carYearTransact', title: '办理年检', data: { objType: 'free' } },
  'car-year-check': {
    name: 'carYearCheck',
    title: '车辆年检',
    data: carRecord,
    variants: {
      early: { data: { ...carRecord, reg_time: getDateDaysAgo(400) } },
      old: { data: { ...carRecord, reg_time: getDateDaysAgo(6873) } },
    },
  },
  'car-add-information': {
    name: 'carAddInformation',
    title: '补充资料',
    data: {
      ...opener,
      queList: (['XSZ', 'JQX', 'SFZ'] as const).map(requirementType => ({
        requirementType,
        requirementName: '',
        description: '',
        confirmType: 1 as const,
      })),
    },
  },
  'car-year-order': {
    name: 'carYearOrder',
    title: '车辆年检',
    data: inspection,
    variants: {
      onLine: {
        data: {
          ...inspection,
          nj_type: 2,
          transact_type: 7,
          cityName: '重庆市',
          cityRegion: '渝中区',
          name: '重庆市',
          code: '500000',
        },
      },
    },
  },
  'user-my-order': { name: 'userMyOrder', title: '我的订单', variants: { none: { as: 'newcomer' } } },
  'car-order-detail': {
    name: 'carOrderDetail',
    title: '订单详情',
    data: { orderType: 'weizhang', orderNum: 'CW20269000' },
    variants: {
      failed: { data: { orderType: 'weizhang', orderNum: 'CW20268991' } },
      inspection: { data: { orderType: 'nianshen', orderNum: 'CW20268996' } },
      refused: { data: { orderType: 'nianshen', orderNum: 'CW20268990' } },
    },
  },
  'car-oil-order-info': {
    name: 'carOilOrderOnfo',
    title: '订单详情',
    data: { orderType: 'youka', orderNum: 'CW20268998' },
  },
  'car-wait-pay': { name: 'carWaitPay', title: '订单详情', data: { orderType: 'nianshen', orderNum: 'CW20268999' } },
  'car-use-coupon': { name: 'carUseCoupon', title: '优惠券', data: { ...opener, type: 'WZ' } },
  'index-frame1': { name: 'travel', param: {}, variants: { newcomer: { as: 'newcomer' } } },
  'odb-my-odb': { name: 'newmyodb', title: '我的Kelvard', data: 'car-1', variants: { none: { as: 'newcomer' } } },
  'car-obd-center': { name: 'carObdCenter', title: '我的Kelvard', data: {} },
  'car-OBD': { name: 'carObd', title: 'Kelvard详情', data: 'car-1' },
  'car-obd-bind': { name: 'carObdBind', title: '绑定Kelvard', data: {} },
  'flow-recharge': {
    name: 'flowRecharge',
    title: 'MireloKelvard流量支付',
    data: { obd, flowMoney: '120.00', walletMoney: '2718.40', type: 'LLCZ', winName: 'root' },
  },
  'obd-flow-pay': {
    name: 'obdFlowPay',
    title: 'MireloKelvard流量支付',
    data: { obd: '860412230022', flowMoney: '120.00', walletMoney: '80.00', type: 'BXCD', winName: 'root' },
  },
  'obd-location': { name: 'location', title: '当前位置', data: { carGuid: 'car-1' } },
  'odb-shock-warn': { name: 'shock_warn', title: '震动警告', data: { obd } },
  odb_housekeeper: { name: 'odb_house', title: '保养管家', data: { obd } },
  'today-journey': { name: 'todayJourney', title: '行车管理', data: carWithDevice },
  'drive-line': { name: 'driveLine', title: '行车轨迹', data: { obd, date: trip } },
  'drive-action': { name: 'driveAction', title: '驾驶行为', data: { obd, date: trip } },
  'car-alarm-set': { name: 'carAlarmSet', title: '汽车安全', data: 'car-1' },
  'car-danger': { name: 'carDanger', title: '驾驶评测', data: carWithDevice },
  'car-emergency': { name: 'carEmergency', title: '一键求救', data: 'car-1' },
  'car-emergency-add': {
    name: 'carEmergencyAdd',
    title: '紧急联络人',
    data: { carGuid: 'car-1' },
  },
  'car-detail': { name: 'carDetail', title: '车辆详情', data: carWithDevice },
  'car-oil': { name: 'carOil', title: '加油卡充值' },
  'car-oil-pay': {
    name: 'carOilPay',
    title: '在线支付',
    data: { order_num: 'oil-1', payment: '500', flue_idcard: '1000111100012345678', flue_name: '林知夏' },
  },
  'car-transfer': { name: 'carTransfer', title: '转移车辆', data: { carGuid: 'car-1', carInfo: '远途川A8Z66K' } },
};
