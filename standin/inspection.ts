/** The yearly vehicle inspection (年审), done by an agency. */
import type { AgencyRegion, DocumentType, InspectionQuote } from '@/screens/vehicles/inspection/requests';
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from './handlers';
import { settleBill } from './money';
import {
  addServiceOrder,
  prepareServiceOrderBill,
  expireAndListServiceOrders,
  type ServiceOrder,
  serviceOrders,
  reportServiceOrder,
  chooseCoupon,
} from './service-orders';
import { getDateText } from './times';
import { getVehicles } from './vehicles';

/**
 * The region names double as keys: `Cartrial/AnnualReview` compares the chosen city with the two
 * city constants below, so a renamed region needs the same change there.
 */
const regions: AgencyRegion[] = [
  {
    regionName: '成都市',
    regionCode: '510100',
    regionlist: ['武侯区', '锦江区', '青羊区', '高新区'].map(name => ({ name })),
  },
  { regionName: '绵阳市', regionCode: '510700', regionlist: ['涪城区', '游仙区'].map(name => ({ name })) },
  { regionName: '重庆市', regionCode: '500000', regionlist: ['渝中区', '江北区'].map(name => ({ name })) },
  { regionName: '攀枝花市', regionCode: '510400', regionlist: ['东区', '西区'].map(name => ({ name })) },
];
/**
 * This city stays in `regions`, so it can be picked, and only the quote request then answers with
 * status 201 and no data.
 */
const CITY_NOT_SERVED = '攀枝花市';
const CITY_ASKING_AREA = '重庆市';
const EXEMPT_YEARS = 6;
const TOO_OLD_YEARS = 15;
const INTERVAL_YEARS = 2;
const YEAR_MS = 31_557_600_000;
const mailAddress = {
  name: 'Mirelo养车年检部',
  phone: '028-88160968',
  location: '四川省成都市武侯区天府三街199号年检资料组',
};

/**
 * The plate and the due day must both match as text, so an order for an earlier inspection of the
 * same car does not count for the next one.
 */
const hasOrder = (car: string, due: string, ...states: ServiceOrder['state'][]) =>
  serviceOrders.some(one => one.car_num === car && one.inspection?.check_date === due && states.includes(one.state));
/** Whether the inspection is done or being handled. */
const isHandled = (car: string, due: string) => hasOrder(car, due, '已支付', '办理中', '已完成');
/**
 * Gives the UTC day as YYYY-MM-DD, a form in which comparing texts also compares dates.
 */
const formatDay = (due: Date) => due.toISOString().slice(0, 10);

/** The next inspection, every two years. A missed one stays due for a year, unless all `cars` have had it. */
function nextInspection(registered: string, cars: string[] = []) {
  const due = new Date(registered);
  if (Number.isNaN(due.getTime())) return undefined;
  // The closure reads `due` anew in each pass of the loop. The length test matters: `every` is
  // true for an empty list, so without cars no date would ever end the loop.
  const isDone = () => cars.length > 0 && cars.every(car => hasOrder(car, formatDay(due), '已完成'));
  // The first step is taken before any test, so the registration day itself is never returned.
  // Registered 2020-03-01 and asked on 2025-01-10: 2022-03-01 is more than a year past and
  // skipped, 2024-03-01 is returned although it is overdue.
  do due.setFullYear(due.getFullYear() + INTERVAL_YEARS);
  while (due.getTime() < Date.now() - YEAR_MS || isDone());
  return due;
}
const vehicleAgeAt = (registered: string, date: Date) => (date.getTime() - new Date(registered).getTime()) / YEAR_MS;
const createRequirement = (requirementType: DocumentType | 'OTHER', requirementName: string, confirmType = 1) => ({
  requirementType,
  requirementName,
  confirmType,
  description: requirementName,
});

export const inspectionHandlers = {
  'Cartrial/getCheckList': ({ registerDate }, { user }) => {
    // The request carries no plate, so the caller's cars are matched by registration date. If two
    // cars share it, the date moves on only when both have a completed order.
    const due = nextInspection(
      registerDate,
      getVehicles(user?.guid)
        .filter(car => car.reg_time === registerDate)
        .map(car => car.car_num),
    );
    return due ? { code: 0, data: [{ checkDate: formatDay(due), default: 1 }] } : { code: 1 };
  },
  'Cartrial/checkInfo': ({ registerDate, checkDate, carNumber }) => {
    const due = checkDate ? new Date(checkDate) : nextInspection(registerDate);
    if (!due) return { code: 1 };
    const years = vehicleAgeAt(registerDate, due);
    // The half year absorbs calendar rounding. From 2017-03-01 to 2023-03-01 are 2191 days, or
    // 5.9986 years of 365.25 days, so a plain test for more than 6 would miss the sixth-year
    // inspection.
    const atStation = years > EXEMPT_YEARS - 0.5;
    // For `state`, a paid, running or completed order wins and gives 0, even after the due day.
    // Otherwise a day before today gives 2, and today or later gives 1.
    return {
      code: 0,
      data: {
        canProcess: years > TOO_OLD_YEARS ? 0 : 1,
        inspectionType: atStation ? 2 : 1,
        transactTypeList: [{ transactType: atStation ? 7 : 1 }],
        processRegionList: regions,
        state: isHandled(carNumber, checkDate) ? 0 : formatDay(due) < getDateText() ? 2 : 1,
      },
    };
  },
  'Cartrial/AnnualReview': ({ city, transactType }) => {
    if (city === CITY_NOT_SERVED) return { code: 0, status: 201, msg: `${city}暂未开通年检代办，敬请期待` };
    // The type comes back as text here, while `Cartrial/checkInfo` sends it as the number 7.
    const atStation = transactType === '7';
    // `Cartrial/getOrderId` compares against these same texts, so a price changed in only one of
    // the two places makes it refuse the orders.
    const price = atStation ? '398.00' : '298.00';
    const data: InspectionQuote = {
      payAmount: price,
      orderAmount: price,
      sign: city === CITY_ASKING_AREA ? 1 : 0,
      type: 'CT',
      mailAddress,
      requirementList: atStation
        ? [createRequirement('OTHER', '三角警告牌')]
        : [
            createRequirement('XSZ', '行驶证正副本'),
            createRequirement('JQX', '交强险'),
            createRequirement('SFZ', '身份证', 0),
          ],
      ...(atStation && {
        priceExplain: '我已阅读并同意：费用包含检测费、代办费和一次免费复检；检测不合格产生的维修费用由车主承担。',
      }),
    };
    return { code: 0, data };
  },
  'Cartrial/getOrderId': (
    { carNumber, payment, order_money, coupon, pay_type, registerDate, checkDate, transactType },
    { user },
  ) => {
    if (!user) return refuse('请先登录');
    if (isHandled(carNumber, checkDate)) return refuse('该车辆本期年检已支付，请勿重复下单');
    const price = transactType === '7' ? '398.00' : '298.00';
    // The full price must match as text, the payment only as a number. A coupon covers the whole
    // price: at 398.00 the payment must be 0 with a coupon and 398 without.
    if (order_money !== price || Number(payment) !== (coupon ? 0 : Number(price)))
      return refuse('订单金额已变化，请重新下单');
    const order = addServiceOrder(
      {
        user: user.guid,
        type: 'nianshen',
        car_num: carNumber,
        fullPrice: price,
        amount: payment,
        inspection: {
          register_date: registerDate,
          check_date: checkDate,
          transact_type: transactType,
          transact_type_name: transactType === '7' ? '上线检测' : '六年免检',
          order_mark: '',
        },
      },
      old => old.car_num === carNumber,
    );
    // The coupon is attached to an existing order, so a failure has to undo the order just added.
    // The cancelled state is not among those `isHandled` looks for, so the car can be ordered for
    // again.
    if (!chooseCoupon(order, user, 'NS', coupon)) {
      order.state = '用户取消';
      return refuse('优惠券不可用');
    }
    return prepareServiceOrderBill(order.number, user, pay_type);
  },
  'Cartrial/mireloPay': ({ order_num }, { user }) => {
    const order = expireAndListServiceOrders(user).find(one => one.number === order_num);
    // A missing order gives NaN, which is not 0, so it is refused before `settleBill` runs. Orders
    // with anything left to pay are refused in the same way.
    if (Number(order?.amount) !== 0 || !settleBill(order_num, 'BAGEPAY')) return refuse('订单不能使用优惠券支付');
    reportServiceOrder(order_num, user);
    return {};
  },
  'Cartrial/settle': ({ order_num }, { user }) =>
    reportServiceOrder(order_num, user) === '办理中' ? { code: 0, msg: '' } : { code: 1, msg: '订单未支付' },
  'Cartrial/getOrderInfo': ({ exorderid }, { user }) => {
    const order = expireAndListServiceOrders(user).find(one => one.number === exorderid);
    if (!order) return { msg: '订单不存在' };
    return {
      msg: 'OK',
      data: {
        mailAddress,
        tracks: [{ description: order.state === '已完成' ? '年检标志已寄回，请注意查收' : '等待收取您寄送的资料' }],
      },
    };
  },
} satisfies Partial<Handlers<UserService>>;
