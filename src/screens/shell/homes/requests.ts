import type { LaunchButton } from '@/widget/requests';
import type { CoverageFlags } from '@/widget/script/coverages';
import type { YesNo } from '@/widget/script/url';

export interface Banner {
  title: string;
  banner: string;
  url: string;
  banner_type: 'URL' | 'HD' | 'PAGE' | 'SHARE';
}

interface HomeInitReply {
  /** "YES": login expired. */
  daoqi: YesNo;
  server_tel: string;
  city_name: string;
  pro_name: string;
  city_code: number;
  banner: { count: number; list: Banner[] };
  member: { user_type: number };
  ser_btn: LaunchButton[];
}

/** A merchant's record of a customer: car, insurance and maintenance. */
export interface MerchantCustomerRecord extends CoverageFlags {
  id: string;
  name: string;
  tel: string;
  idcard: string;
  car_guid: string;
  /** The entered model. `car_pro`: brand, `car_pro_sub`: series. */
  car_model: string;
  car_pro: string;
  car_pro_sub: string;
  car_num: string;
  car_frame: string;
  /** Empty for insurers that aren't in the company's list. */
  bx_com_id: string;
  bx_com: string;
  bxcomtel: string;
  bx_start: string;
  bx_end: string;
  is_bx_dq: YesNo;
  bx_dq_day: number;
  by_km: string;
  yi_by_km: string;
  by_last: string;
  by_next: string;
  is_by_dq: YesNo;
  by_dq_day: number;
}

interface OfUser {
  user_guid: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'App/init'(sent: {
      userGuid: string;
      deviceId: string;
      version: string;
      systemType: string;
      deviceModel: string;
      cityName: string;
    }): HomeInitReply;
    /** Whether the user still has to sign the contract of a dashcam agent. */
    'Partner/vtagent_need_sign'(sent: OfUser): { need_sign: YesNo; info?: Record<string, string> };
    /** Whether to show the gift for joining the mutual aid. */
    'App/jiyou_tip'(sent: OfUser): { is_tip: YesNo };
    /** 201: the mutual-aid tip has to be shown. */
    'Repair/is_tip_srb'(sent: OfUser): object;
    'Custom/my_info'(sent: OfUser): { is_luru: YesNo; data?: { count: number; list: MerchantCustomerRecord[] } };
  }
  interface DashcamCloud {
    /** Last parking place, with photos of the front and rear camera. Null if the car was never parked. */
    'Device/lastParking'(sent: {
      eye_device_id: string;
    }): { long: number | string; lat: number | string; resources_list?: { access_signed_url: string }[] } | null;
  }
}
