import type { RepairShopRecord } from '@/widget/requests';
import { merchants } from './merchants';

interface Spot { lng: number; lat: number }
const KM_PER_DEGREE = 111;
function kilometres(one: Spot, other: Spot) {
  const east = (one.lng - other.lng) * Math.cos(one.lat * Math.PI / 180);
  return Math.hypot(east, one.lat - other.lat) * KM_PER_DEGREE;
}

const CENTRE: Spot = { lng: 104.0668, lat: 30.5728 };
/** The shops lie around the middle of the city, the later ones farther out. */
const spotOf = (i: number): Spot => ({ lng: CENTRE.lng + Math.cos(i * 2.4) * 0.009 * (i + 1), lat: CENTRE.lat + Math.sin(i * 2.4) * 0.008 * (i + 1) });

/** The shops for repairs and maintenance, the nearest first. */
export function shopsNear(place: Spot): RepairShopRecord[] {
  return merchants.map((shop, i) => {
    const spot = spotOf(i);
    return {
      id: String(i + 1), guid: shop.guid, lon: spot.lng.toFixed(6), lat: spot.lat.toFixed(6), is_holder: i ? 'NO' as const : 'YES' as const,
      business: shop.store_name, province: '四川省', city: '成都市', area: shop.area, addr: `四川省成都市${shop.area}天府大道${(i + 1) * 18}号`, phone: `028-8500${1001 + i}`,
      worktime: '08:30-19:00', weektime: '09:00-18:00', image: `${shop.logo},shop/${shop.guid}-2.png`, hearimg: shop.logo, project: shop.pro_ject.map(({ name }) => name).join(','),
      distance: (place.lat && place.lng ? kilometres(place, spot) : Number(shop.km)).toFixed(1),
    };
  }).sort((a, b) => Number(a.distance) - Number(b.distance));
}
