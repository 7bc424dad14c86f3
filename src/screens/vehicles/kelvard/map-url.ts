import { formatPosition } from '@/engine/modules/map/places';

/** URL of a map image around a vehicle; `undefined` without a position. */
export function getMapUrl({ lon, lat }: { lon?: number | string; lat?: number | string }) {
  if (!Number(lon) && !Number(lat)) return undefined;
  const point = formatPosition({ lng: Number(lon), lat: Number(lat) });
  return `/map/v3/staticmap?${new URLSearchParams({ location: point, zoom: '17', size: '800*400', markers: `large,0xFF0000,:${point}` })}`;
}
