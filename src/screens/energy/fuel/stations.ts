import type { FuelStation } from '@/widget/script/fuel';
import { BY_DISTANCE, type FuelFilter } from './preferences';

/** The number at the start of a filter: 50 in "50km内", 0 in "0#". */
const parseNumber = (text: string) => parseInt(text, 10);

/** A station's prices of a grade; as a rule one. */
export const findPrices = ({ oilPriceList = [] }: FuelStation, grade: string) =>
  oilPriceList.filter(({ oilNo }) => Number(oilNo) === parseNumber(grade));

/** Sorts by distance or price; ties keep their order. */
export const sortStations = (stations: FuelStation[], { order }: FuelFilter) =>
  stations.toSorted((a, b) =>
    order === BY_DISTANCE ? Number(a.km) - Number(b.km) : Number(a.sortMoney) - Number(b.sortMoney),
  );

/** The stations within the range that have the grade, in the order that was chosen. */
export const filterAndSortStations = (stations: FuelStation[], filter: FuelFilter) =>
  sortStations(
    stations.flatMap(station => {
      const row = findPrices(station, filter.grade).at(-1);
      return row && Number(station.km) <= parseNumber(filter.range) ? [{ ...station, sortMoney: row.priceYfq }] : [];
    }),
    filter,
  );

/** The station with the live price to sort by. Without this grade it keeps its old one. */
export const updateSortPrice = (station: FuelStation, grade: string): FuelStation => ({
  ...station,
  sortMoney: station.oilPriceList?.findLast(({ oilName }) => oilName === grade)?.priceYfq ?? station.sortMoney,
});
