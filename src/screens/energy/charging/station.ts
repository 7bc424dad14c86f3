import { useReply } from '@/widget/script/reply';
import { _getApi } from '@/widget/script/url';
import type {} from './requests';

export interface StationParam {
  stationid: string;
  lonlat: string;
}

export function useStation({ lonlat, stationid: stationId }: StationParam) {
  const { reply, failed, load } = useReply(
    async () => (await _getApi('Cdianapi/queryStationDetail', { lonlat, stationId }))?.data,
  );
  return { station: reply, failed, load };
}

/** Parses a position such as 104.06,30.57; `undefined` if there is none. */
export function parseStationPosition(lonlat = '') {
  const [lng = 0, lat = 0] = lonlat.split(',').map(Number);
  return lng && lat ? { lng, lat } : undefined;
}
