import type { VehicleRecord } from '@/widget/vehicle';

/** A vehicle's first photos, as the plan has them. */
export interface SrbPhotoSet {
  /** Their names, joined by commas. */
  img: string;
  /** Why they were refused. */
  img_info: string;
  img_status: 'NO' | 'WAIT' | 'FAIL' | 'YES';
}

declare module '@/widget/script/url' {
  interface UserService {
    /** Whether the photos of the windscreens are missing, and whether the vehicle has been authenticated. */
    'REPAIR/is_tip'(sent: { car_guid: string }): { is_tip: 'YES' | 'NO'; car_auth: VehicleRecord['car_auth']; car: Pick<VehicleRecord, 'car_guid' | 'car_num' | 'car_pro'> };
    /** Here the message is the answer; in a refusal it is the reason. */
    'REPAIR/reloadImg'(sent: { car_guid: string }): Bare<{ status: number; msg: SrbPhotoSet | string }>;
    'REPAIR/addimg'(sent: { car_guid: string; img: string }): object;
  }
}
