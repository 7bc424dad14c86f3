import type { MerchantShop } from '@/widget/requests';

/** The user's merchant, as shown in bookings. */
export type BookingMerchant = Partial<MerchantShop> & { phone?: string };

interface MaintenanceBooking {
  user_carguid: string;
  user_guid: string;
  user_name: string;
  user_tel: string;
  user_project: string;
  /** 2026-12-08 09:05 */
  user_time: string;
  /** Empty for a user without a merchant. */
  b_guid: string;
  user_remark: string;
}
export type BookingInfo = Pick<
  MaintenanceBooking,
  'user_name' | 'user_tel' | 'user_project' | 'user_time' | 'user_remark'
> & { car_pro: string; car_pro_sub: string; car_pro_type: string; car_num: string };

declare module '@/widget/script/server-types' {
  interface UserService {
    /** Services that can be booked. */
    'Custom/add_baoyao_info'(sent: { user_guid: string }): { project?: string[] };
    'Custom/add_baoyao'(sent: MaintenanceBooking): object;
    'Custom/info_baoyao'(sent: { id: string }): { data: BookingInfo };
  }
}
