import type { DashcamEventRecord } from '@/widget/script/dashcam/requests';

/** What the list of messages hands on, and the home panel and notices in part. */
export interface EventParam { request_id: string; eye_device_id: string; uuid?: string; token?: string }
/** Names a live stream in the dashcam cloud. */
export interface StreamName { app_name: string; stream_name: string }
export type EventType = DashcamEventRecord['event_type'];

declare module '@/widget/script/url' {
  interface DashcamCloud {
    /** Has the dashcam stream what it sees. The broker tells when the stream is there. */
    'POST Device/requestLive'(sent: { request_id: string; eye_device_id: string }): { live_info: StreamName; live_end_time: number };
    /** Somebody begins (1) or ends (2) to watch. */
    'PATCH common/liveWatch'(sent: StreamName & { status: 1 | 2; protocol: 'flv' | '' }): { live_info: { live_url: string } };
    'PATCH Device/switchCamera'(sent: { eye_device_id: string }): object;
  }
}
