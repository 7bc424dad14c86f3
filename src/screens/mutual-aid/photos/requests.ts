import type { VehicleRecord } from '@/widget/vehicle';

/** A vehicle's photos and their review state. */
export interface SrbPhotoSet {
  /** Photo names, joined by commas. */
  img: string;
  /** Reason for a refusal. */
  img_info: string;
  img_status: 'NO' | 'WAIT' | 'FAIL' | 'YES';
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** Whether the photos of the windscreens are missing, and whether the vehicle has been authenticated. */
    'REPAIR/is_tip'(sent: { car_guid: string }): {
      is_tip: YesNo;
      car_auth: VehicleRecord['car_auth'];
      car: Pick<VehicleRecord, 'car_guid' | 'car_num' | 'car_pro'>;
    };
    /** `msg`: the photo record, or in a refusal the reason as text. */
    'REPAIR/reloadImg'(sent: { car_guid: string }): RawReply<{ status: number; msg: SrbPhotoSet | string }>;
    'REPAIR/addimg'(sent: { car_guid: string; img: string }): object;
  }
}
