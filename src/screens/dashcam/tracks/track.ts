import type { Position } from '@/engine/phone';
import { _getVtlApi } from '@/widget/script/url';
import type { TrackParam, TrackRecord } from './requests';

const place = (long?: number, lat?: number): Position | undefined => lat ? { lng: Number(long), lat: Number(lat) } : undefined;
export const startOf = ({ start_long, start_lat }: Partial<TrackRecord>) => place(start_long, start_lat);
export const endOf = ({ end_long, end_lat }: Partial<TrackRecord>) => place(end_long, end_lat);

export async function trackOf({ eye_device_id, request_id }: TrackParam) {
  const reply = await _getVtlApi('', 'v2/Device/stroke', { eye_device_id, request_id }, 'NO');
  return reply?.code === 200 && reply.data?.start_time ? reply.data : undefined;
}

/** 2时5分; a drive of more than a day has more than 24 hours. */
export function durationText(seconds: number) {
  const minutes = Math.floor(seconds / 60);
  const hours = Math.floor(minutes / 60);
  return `${hours ? `${hours}时` : ''}${minutes % 60}分`;
}
/** 12.35公里 */
export const distanceText = (metres: number) => `${(Math.round(metres / 10) / 100).toFixed(2)}公里`;
