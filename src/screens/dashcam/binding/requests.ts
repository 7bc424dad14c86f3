import type { StatusPageData } from '@/widget/vehicle';

/** How adding a vehicle for a new dashcam has ended. */
export interface DashcamCarStatus extends StatusPageData { car_guid?: string; /** Why the server refused it. */ reason?: string }

/** What the page after a binding is opened with. Whoever doesn't know the model leaves it out. */
export interface BoundParam { car_id?: string; etc?: number }

declare module '@/widget/script/url' {
  interface DashcamCloud {
    /** Lets one dashcam be bound to this vehicle, for a while. */
    'Device/getBindRequestToken'(sent: { car_id: string }): { request_token: string; expire_time_utc: number | string };
    /** The SIM card with this IMSI, or null when the cloud doesn't know it. */
    'v2/Device/iotSimCard'(sent: { sim_imsi: string }): { sim_number: string } | null;
    /** An SMS to the card in the dashcam: "ok" means that it has been sent. */
    'POST device/sendBindSMS'(sent: { sim_number: string; imei: string }): object;
  }
}
