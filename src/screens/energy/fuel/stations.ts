import type { FuelStation } from '@/widget/script/fuel';
import { BY_DISTANCE, type FuelFilter } from './preferences';

/** 50 in "50km内", 0 in "0#". */
const numberIn = (text: string) => parseInt(text, 10);

/** A station's prices of a grade; as a rule one. */
export const rowsOf = ({ oilPriceList = [] }: FuelStation, grade: string) => oilPriceList.filter(({ oilNo }) => Number(oilNo) === numberIn(grade));

/** The nearest or the cheapest first. What is equal keeps its order. */
export const sorted = (stations: FuelStation[], { order }: FuelFilter) =>
  stations.toSorted((a, b) => order === BY_DISTANCE ? Number(a.km) - Number(b.km) : Number(a.sortMoney) - Number(b.sortMoney));

/** The stations within the range that have the grade, in the order that was chosen. */
export const matching = (stations: FuelStation[], filter: FuelFilter) => sorted(stations.flatMap(station => {
  const row = rowsOf(station, filter.grade).at(-1);
  return row && Number(station.km) <= numberIn(filter.range) ? [{ ...station, sortMoney: row.priceYfq }] : [];
}), filter);

/** Stations whose prices have just come are sorted by these; one that has lost the grade keeps its earlier price. */
export const repriced = (station: FuelStation, grade: string): FuelStation =>
  ({ ...station, sortMoney: station.oilPriceList?.findLast(({ oilName }) => oilName === grade)?.priceYfq ?? station.sortMoney });
