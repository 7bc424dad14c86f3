import { lngLat } from '@/engine/modules/map/places';

/** A picture of the map around a vehicle; none while nobody knows where it is. */
export function placeOf({ lon, lat }: { lon?: number | string; lat?: number | string }) {
  if (!Number(lon) && !Number(lat)) return undefined;
  const place = lngLat({ lng: Number(lon), lat: Number(lat) });
  return `/map/v3/staticmap?${new URLSearchParams({ location: place, zoom: '17', size: '800*400', markers: `large,0xFF0000,:${place}` })}`;
}
