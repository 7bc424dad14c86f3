import { useAnswer } from '@/widget/script/answer';
import { _getApi } from '@/widget/script/url';
import type {} from './requests';

export interface StationAsked { stationid: string; lonlat: string }

/** What the partner knows of one station. */
export function useStation({ lonlat, stationid: stationId }: StationAsked) {
  const { reply, failed, load } = useAnswer(async () => (await _getApi('', 'Cdianapi/queryStationDetail', { lonlat, stationId }, 'YES'))?.data);
  return { station: reply, failed, load };
}

/** 104.06,30.57 */
export function positionIn(lonlat = '') {
  const [lng = 0, lat = 0] = lonlat.split(',').map(Number);
  return lng && lat ? { lng, lat } : undefined;
}
