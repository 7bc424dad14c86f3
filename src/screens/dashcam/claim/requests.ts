/** The clips of an accident, joined by commas, and the plate that they were taken with, if that is known. */
export interface ClaimVideoSet { uplodearry: string; car_nums?: string }

declare module '@/widget/script/url' {
  interface DashcamCloud {
    /** The car of a dashcam. */
    'Device/car'(sent: { eye_device_imei: string }): { car_num: string };
  }
  interface UserService {
    /** Whether clips straight from the car's dashcam are accepted. `status2` 300: the car must be authenticated first. */
    'Repair/is_careye'(sent: { car_id: string }): { have_dev: 'YES' | 'NO'; status2?: number };
  }
}
