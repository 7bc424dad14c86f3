import { useGranted } from '@/widget/script/answer';
import { _getApi } from '@/widget/script/url';
import type {} from './requests';

export interface StationAsked { stationid: string; lonlat: string }

/** What the partner knows of one station. */
export const useStation = ({ lonlat, stationid: stationId }: StationAsked) =>
  useGranted(async () => {
    const reply = await _getApi('', 'Cdianapi/queryStationDetail', { lonlat, stationId }, 'YES');
    return reply?.status === 200 && !reply.data ? undefined : reply;
  });

/** 104.06,30.57 */
export function positionIn(lonlat = '') {
  const [lng = 0, lat = 0] = lonlat.split(',').map(Number);
  return lng && lat ? { lng, lat } : undefined;
}
