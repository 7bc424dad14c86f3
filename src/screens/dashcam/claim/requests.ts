/** File names of an accident's clips, separated by commas, and the car's plate, if known. */
export interface ClaimVideoSet {
  uplodearry: string;
  car_nums?: string;
}

declare module '@/widget/script/server-types' {
  interface DashcamCloud {
    'Device/car'(sent: { eye_device_imei: string }): { car_num: string };
  }
  interface UserService {
    /** Whether a claim accepts clips from this car's dashcam. `status2` 300: the car must be authenticated first. */
    'Repair/is_careye'(sent: { car_id: string }): { have_dev: YesNo; status2?: number };
  }
}
