import type { Marker } from '@/engine/modules/map/MapView.vue';
import type { Position } from '@/engine/phone';
import type { FuelStation } from '@/widget/script/fuel';
import { formatMoney } from '@/widget/script/money';

const brands: Record<string, string> = { 1: 'PetroChina', 2: 'SINOPEC', 3: 'Shell' };
/** The grade that most cars take, by which the map compares prices. */
const COMMON_GRADE = '92#';
/** The price that a station's marker shows, if it has any. Of two prices for a grade the last, as on the station's page. */
export function findMarkerPrice({ oilPriceList }: FuelStation) {
  const findPrice = (grade?: string) => oilPriceList?.findLast(({ oilName }) => oilName === grade);
  return findPrice(COMMON_GRADE) ?? findPrice(oilPriceList?.[0]?.oilName);
}
function getPriceLabel(station: FuelStation) {
  const price = findMarkerPrice(station);
  return price && `${price.oilName} ¥${formatMoney(price.priceYfq)}`;
}
/** `id`: the station's index in its list. */
export const createStationMarker = (station: FuelStation, id: number): Marker => ({
  id,
  name: station.gasName,
  lng: station.gasAddressLongitude,
  lat: station.gasAddressLatitude,
  picture: `/image/${brands[station.gasType] ?? 'other_jiayou'}.svg`,
  size: [23, 28],
  label: getPriceLabel(station),
});

const CAR_MARKER_ID = 489;
export const createCarMarker = ({ address, ...position }: Position & { address: string }): Marker => ({
  id: CAR_MARKER_ID,
  name: '我的车',
  ...position,
  picture: '/image/car.svg',
  size: [36, 36],
  label: address,
  draggable: true,
});
