import type { Position } from '@/engine/phone';
import { _getVtlApi } from '@/widget/script/url';
import type { TrackParam, TrackRecord } from './requests';

const toPosition = (long?: number, lat?: number): Position | undefined =>
  lat ? { lng: Number(long), lat: Number(lat) } : undefined;
export const getStartPosition = ({ start_long, start_lat }: Partial<TrackRecord>) => toPosition(start_long, start_lat);
export const getEndPosition = ({ end_long, end_lat }: Partial<TrackRecord>) => toPosition(end_long, end_lat);

export async function loadTrack({ eye_device_id, request_id }: TrackParam) {
  const reply = await _getVtlApi('v2/Device/stroke', { eye_device_id, request_id }, { loader: false });
  return reply?.code === 200 && reply.data?.start_time ? reply.data : undefined;
}

/** Such as 2时5分. Hours can exceed 24. */
export function formatDuration(seconds: number) {
  const minutes = Math.floor(seconds / 60);
  const hours = Math.floor(minutes / 60);
  return `${hours ? `${hours}时` : ''}${minutes % 60}分`;
}
/** 12.35公里 */
export const formatKilometres = (metres: number) => `${(Math.round(metres / 10) / 100).toFixed(2)}公里`;
