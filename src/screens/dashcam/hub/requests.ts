import type { YesNo } from '@/widget/script/url';

/** Parameter of a dashcam's hub and of the pages behind it. Before the binding only the car is set. */
export interface DashcamHubParam {
  shebeistatus: 'NO' | 'binding' | 'YES';
  /** May be empty. */
  car_id: string;
  /** The dashcam's id in the cloud, the same as `eye_device_id`. */
  id?: string;
  eye_device_id?: string;
  imei?: string;
  bind_token?: string;
  sim_number?: string;
  /** 1: the ETC model. */
  etc?: number;
  carNum?: string;
  car_guid?: string;
  car_pro?: string;
  /** Wallet balance, once loaded. */
  user_zova_money?: string;
}

/** One picture for each step. */
export interface Guide {
  count: number;
  list: string[];
}

/** How long a dashcam's service is paid for. */
export interface ServiceFeeStatus {
  user_zova_money: string;
  bind_day: number;
  service_expire_time: string;
  service_expire_day: number;
  /** HTML. */
  tip_msg: string;
  is_tip: YesNo;
  vtczjs: Guide;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Custom/vt_recharge'(sent: { eye_device_id?: string; user_guid: string }): { data: ServiceFeeStatus };
  }
}
