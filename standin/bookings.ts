/** Customers' appointments for car care (保养), which a merchant writes down. */
import type { BookingInfo } from '@/screens/car-care/booking/requests';
import type { UserService } from '@/widget/script/url';
import { getOwnCarRecords } from './customers';
import { type Handlers, refuse, slicePage } from './handlers';
import { getTimeText } from './times';
import { getVehicles } from './vehicles';
import { demoGuids, createResettableRows } from './world';

interface Booking extends BookingInfo {
  id: string;
  /**
   * Guid of the account whose list shows the booking. In the sample rows this is the merchant's
   * account, and the customer appears only in `user_name` and `user_tel`.
   */
  user: string;
  merchant: string;
}

const services = ['小保养', '大保养', '更换刹车片', '空调清洗', '四轮定位'];
/**
 * The fields carry the names of a booking's fields, because each sample row spreads one of these
 * cars into itself.
 */
const cars = [
  {
    user_name: '赵一鸣',
    user_tel: '13811112222',
    car_pro: '海澜',
    car_pro_sub: 'S8',
    car_pro_type: '2021款 1.5T',
    car_num: '川A6M25T',
  },
  {
    user_name: '孙莉',
    user_tel: '13833334444',
    car_pro: '安行',
    car_pro_sub: 'X5',
    car_pro_type: '2020款 2.0L',
    car_num: '川A90K7B',
  },
];
/**
 * With ten to a page this fills one page and leaves four rows for the second. Ids run from 14 down
 * to 1, so the highest comes first, as with rows added later.
 */
const BOOKING_COUNT = 14;
const PAGE_SIZE = 10;
/** Maintenance bookings (保养) with the demo merchant, for two pages. */
export const bookings = createResettableRows<Booking>(() =>
  Array.from({ length: BOOKING_COUNT }, (_, i) => ({
    id: String(BOOKING_COUNT - i),
    user: demoGuids.merchant,
    merchant: 'shop-1',
    ...cars[i % cars.length]!,
    user_project: services[i % services.length]!,
    user_time: getTimeText(i * 24 - 2).slice(0, 16),
    user_remark: i % 3 ? '' : '顺便检查一下刹车异响',
  })),
);

export const bookingHandlers = {
  'Custom/add_baoyao_info': () => ({ project: services }),
  'Custom/add_baoyao': (
    { user_carguid, user_name, user_tel, user_project, user_time, b_guid, user_remark },
    { user },
  ) => {
    // A booking needs a shop that the user belongs to; the sent `b_guid` is compared with it
    // below.
    if (!user?.shopGuid) return refuse('您还不是门店的客户，暂时不能预约');
    // The car may come from the user's vehicles or from the customer records. Vehicles stand first
    // and win if both hold the same guid.
    const car = [...getVehicles(user.guid), ...getOwnCarRecords(user)].find(one => one.car_guid === user_carguid);
    if (!car) return refuse('没有找到这辆车');
    // Keeps a customer from booking with a shop other than their own.
    if (b_guid !== user.shopGuid) return refuse('商家信息有误');
    if (Date.parse(user_time) < Date.now()) return refuse('到店时间已过');
    const { car_pro, car_pro_sub, car_model, car_num } = car;
    // In customers' records `car_model` only repeats the series.
    const car_pro_type = car_model === car_pro_sub ? '' : car_model;
    // Put in front so that it opens the first page. With 14 rows the new id is 15, which stays
    // unique as long as rows are never removed.
    bookings.unshift({
      id: String(bookings.length + 1),
      user: user.guid,
      merchant: b_guid,
      user_name,
      user_tel,
      user_project,
      user_time,
      user_remark,
      car_pro,
      car_pro_sub,
      car_pro_type,
      car_num,
    });
    return {};
  },
  'Custom/list_baoyao': ({ page }, { user }) => {
    // Filtered before slicing, so pages hold only the user's rows. The count is taken after
    // slicing and covers this page: 14 bookings give 10 and then 4.
    const list = slicePage(
      bookings.filter(one => one.user === user?.guid),
      page,
      PAGE_SIZE,
    );
    return { count: list.length, list };
  },
  'Custom/info_baoyao': ({ id }, { user }) => {
    // Somebody else's booking gets the same refusal as an id that doesn't exist.
    const data = bookings.find(one => one.id === id && one.user === user?.guid);
    return data ? { data } : refuse('预约不存在');
  },
} satisfies Partial<Handlers<UserService>>;
