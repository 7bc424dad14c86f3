import { Hono } from 'hono';
import type { FuelPriceRow, FuelStation } from '@/screens/shell/homes/requests';
import type { UserService } from '@/widget/script/url';
import type { Answers } from './answers';
import { table } from './world';

const names = ['中国石油天府加油站', '中国石化剑南加油站', '壳牌高新加油站', '顺源加油站', '中国石油锦江加油站', '中国石化会展加油站', '民丰加油站'];
const brands = [1, 2, 3, 4, 1, 2, 5];
const STEP = 0.004;

const priceRows = (off: number): FuelPriceRow[] => [[92, 7.68], [95, 8.21], [98, 9.35], [0, 7.32]].map(([oilNo, price]) =>
  ({ oilNo: oilNo!, oilName: `${oilNo}#`, priceOfficial: price!, priceYfq: Number((price! - off).toFixed(2)) }));

/** How many stations there are around any position. A test can put another number here. */
export const stationCount = table(() => [7]);

/** Stations in rings around the position that was asked for. */
export function stationsNear(lng: number, lat: number): FuelStation[] {
  return Array.from({ length: stationCount[0]! }, (_, i) => {
    const angle = i * 2.4;
    const away = STEP * (0.5 + Math.sqrt(i));
    const [lon, north] = [Number((lng + Math.cos(angle) * away).toFixed(6)), Number((lat + Math.sin(angle) * away).toFixed(6))];
    return {
      gasId: `GS${1000 + i}`, gasName: names[i % names.length]!, gasAddress: `${names[i % names.length]}路${i + 1}号`, gasType: brands[i % brands.length]!,
      gasAddressLongitude: lon, gasAddressLatitude: north, lon, lat: north, km: Number((away * 100).toFixed(1)), oilPriceList: priceRows(0.2),
    };
  });
}

export const fuelAnswers = {
  'Jiayou/latLngGasList': ({ lng, lat }) => ({ list: stationsNear(Number(lng), Number(lat)) }),
} satisfies Partial<Answers<UserService>>;

/** The fuel platform itself, whose prices are a little lower than the list's. It has none for every ninth station. */
export const fuel = new Hono()
  .post('/services/v3/begin/platformLoginSimpleAppV4', c => c.json({ code: 200, result: {} }))
  .post('/services/v3/gas/queryPriceByPhone', c => {
    const ids = (c.req.query('gasIds') ?? '').split(',').filter(Boolean);
    return c.json({ code: 200, result: ids.filter((_, i) => i % 9 !== 8).map(gasId => ({ gasId, oilPriceList: priceRows(0.45) })) });
  });
