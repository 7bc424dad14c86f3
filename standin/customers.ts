/** A merchant's notes about customers and their cars. */
import type { CustomerEntry } from '@/screens/car-care/customers/requests';
import type { MerchantCustomerRecord } from '@/screens/shell/homes/requests';
import type { UserService } from '@/widget/script/url';
import { giveCoupon } from './coupons';
import { type Handlers, refuse } from './handlers';
import { DAY_MS, getDateText } from './times';
import { demoGuids, createResettableRows, type User } from './world';

interface Customer extends MerchantCustomerRecord {
  user: string;
}

const SOON_DAYS = 30;
/** Whether the day is near, and how many days are left. */
function checkDueDate(day: string) {
  const daysLeft = Math.max(0, Math.ceil((Date.parse(day) - Date.now()) / DAY_MS));
  return [daysLeft <= SOON_DAYS ? 'YES' : 'NO', daysLeft] as const;
}
const hotlines: Record<string, string> = {
  安途财险: '400-8816-101',
  川盾财险: '400-8816-102',
  恒舟车险: '400-8816-103',
};
type CustomerFields = Omit<Customer, 'bxcomtel' | `is_${string}` | `${string}_dq_day`>;
function createCustomer(fields: CustomerFields): Customer {
  const [is_bx_dq, bx_dq_day] = checkDueDate(fields.bx_end);
  const [is_by_dq, by_dq_day] = checkDueDate(fields.by_next);
  return { ...fields, bxcomtel: hotlines[fields.bx_com] ?? '400-8816-968', is_bx_dq, bx_dq_day, is_by_dq, by_dq_day };
}

/** Merchants' records of customers' cars. */
export const merchantCarRecords = createResettableRows<Customer>(() =>
  [
    {
      id: '1',
      name: '赵一鸣',
      tel: '13811112222',
      idcard: '510107198803125512',
      car_guid: 'customer-car-1',
      car_pro: '海澜',
      car_pro_sub: 'S8',
      car_model: 'S8',
      car_num: '川A6M25T',
      car_frame: 'LHL71808XKN012345',
      bx_com_id: '',
      bx_com: '安途财险',
      bx_start: getDateText(345),
      bx_end: getDateText(-20),
      by_km: '10000',
      yi_by_km: '8200',
      by_last: getDateText(160),
      by_next: getDateText(-25),
      jqx_ccs: 'YES' as const,
      szx: 'YES' as const,
      sjx: 'YES' as const,
      csx: 'YES' as const,
    },
    {
      id: '2',
      name: '孙莉',
      tel: '13833334444',
      idcard: '510104199211070029',
      car_guid: 'customer-car-2',
      car_pro: '安行',
      car_pro_sub: 'X5',
      car_model: 'X5',
      car_num: '川A90K7B',
      car_frame: 'LAX64708XLG067890',
      bx_com_id: '',
      bx_com: '川盾财险',
      bx_start: getDateText(100),
      bx_end: getDateText(-265),
      by_km: '5000',
      yi_by_km: '1200',
      by_last: getDateText(30),
      by_next: getDateText(-150),
      jqx_ccs: 'YES' as const,
    },
  ].map(fields => createCustomer({ ...fields, user: demoGuids.merchant })),
);

export const getOwnCarRecords = (user?: User) => merchantCarRecords.filter(one => one.user === user?.guid);
type EntryFields = { [Field in keyof CustomerEntry]: string };
const toCustomerFields = (user: User, { car_brand, car_guid = '', ...entry }: EntryFields) =>
  ({
    ...entry,
    car_guid,
    car_pro: car_brand,
    car_pro_sub: entry.car_model,
    user: user.guid,
  }) as Omit<CustomerFields, 'id'>;

export const customerHandlers = {
  'Custom/my_info': (_, { user }) => {
    const list = getOwnCarRecords(user);
    return list.length ? { is_luru: 'YES', data: { count: list.length, list } } : { is_luru: 'NO' };
  },
  'Custom/info_user': ({ id }, { user }) =>
    getOwnCarRecords(user).find(one => one.id === id) ?? refuse('没有找到这条资料'),
  'Custom/add_user': (entry, { user }) => {
    if (!user?.shopGuid || entry.b_guid !== user.shopGuid) return refuse('您还不是这家门店的客户');
    if (getOwnCarRecords(user).some(one => one.car_num === entry.car_num)) return refuse('这辆车的资料已经录入过了');
    if (!getOwnCarRecords(user).length)
      giveCoupon(user, { coupon_name: '维修保养抵扣券', free: '¥100', ev_type: 'JIYOUWB' });
    merchantCarRecords.push(
      createCustomer({ ...toCustomerFields(user, entry), id: String(merchantCarRecords.length + 1) }),
    );
    return {};
  },
  'Custom/edit_user': ({ id, ...entry }, { user }) => {
    const index = merchantCarRecords.findIndex(one => one.id === id && one.user === user?.guid);
    if (index < 0) return refuse('没有找到这条资料');
    merchantCarRecords[index] = createCustomer({ ...toCustomerFields(user!, entry), id });
    return {};
  },
} satisfies Partial<Handlers<UserService>>;
