import type { Marker } from '@/engine/modules/map/MapView.vue';
import type { Position } from '@/engine/phone';
import type { RepairShopRecord } from '../requests';
import { _getApi, isRefused } from './url';

/** All repair shops as one list, with their distance from a position. `undefined` if the request fails. */
export async function loadRepairShopsWithDistance({ lng, lat }: Position) {
  const reply = await _getApi('REPAIR/wb_listall', { lng1: lng, lat1: lat });
  if (!reply || isRefused(reply)) return undefined;
  const provinces = reply.status === 200 ? Object.values(reply.list?.infoarry ?? {}) : [];
  return provinces.flatMap(province => Object.values(province).flatMap(city => Object.values(city).flat()));
}

export const isOnMap = ({ lon, lat }: RepairShopRecord) => Boolean(Number(lon) && Number(lat));
/** The company's own shops are golden. */
export const toShopMarkers = (shops: RepairShopRecord[]) =>
  shops.filter(isOnMap).map(({ id, business, lon, lat, is_holder }): Marker => ({
    id,
    name: business,
    lng: Number(lon),
    lat: Number(lat),
    picture: `/icon/${is_holder === 'YES' ? 'golden' : 'bule'}mirelo.svg`,
    size: [40, 40],
  }));
