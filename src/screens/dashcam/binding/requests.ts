import type { StatusPageData } from '@/widget/vehicle';

/** Result of adding a vehicle for a new dashcam. */
export interface DashcamCarStatus extends StatusPageData {
  car_guid?: string;
  /** The server's refusal. */ reason?: string;
}

/** Parameter of the page after a binding. Without `etc`, the page looks up the model. */
export interface BoundParam {
  car_id?: string;
  etc?: number;
}

declare module '@/widget/script/server-types' {
  interface DashcamCloud {
    /** Temporary token to bind one dashcam to a vehicle. */
    'Device/getBindRequestToken'(sent: { car_id: string }): { request_token: string; expire_time_utc: number | string };
    /** The SIM card with this IMSI, or null when the cloud doesn't know it. */
    'v2/Device/iotSimCard'(sent: { sim_imsi: string }): { sim_number: string } | null;
    /** Sends an SMS to the dashcam's SIM card. `msg` "ok": it was sent. */
    'POST device/sendBindSMS'(sent: { sim_number: string; imei: string }): object;
  }
}
