import type { DashcamEventRecord } from '@/widget/script/dashcam/requests';

/** Parameter of the messages' pages. Only the message list sets all fields. */
export interface MessageParam {
  request_id: string;
  eye_device_id: string;
  uuid?: string;
  token?: string;
}
/** Names a live stream in the dashcam cloud. */
export interface StreamName {
  app_name: string;
  stream_name: string;
}
export type MessageType = DashcamEventRecord['event_type'];

declare module '@/widget/script/server-types' {
  interface DashcamCloud {
    /** Starts a live stream. The MQTT event `live_start` follows once it runs. */
    'POST Device/requestLive'(sent: { request_id: string; eye_device_id: string }): {
      live_info: StreamName;
      live_end_time: number;
    };
    /** `status` 1: starts watching, 2: stops. */
    'PATCH common/liveWatch'(sent: StreamName & { status: 1 | 2; protocol: 'flv' | '' }): {
      live_info: { live_url: string };
    };
    'PATCH Device/switchCamera'(sent: { eye_device_id: string }): object;
  }
}
