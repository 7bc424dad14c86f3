import { sayUnlessTold } from '@/engine/dialogs';
import { request } from '@/engine/http';
import type { addressAt } from '@/engine/modules/map/places';
import type { Position } from '@/engine/phone';
import { _getGasList } from './url';
import { loginHeaders } from './user';

/** The price of one grade. `oilNo` is 0 for diesel. */
export interface FuelPriceRow {
  oilNo: number;
  oilName: string;
  /** What users of the app pay, and the national list price. */
  priceYfq: number;
  priceOfficial: number;
  /** The pumps that have this grade, where a page asks for them. */
  gunNos?: { gunNo: number }[];
}
export interface FuelStation {
  gasId: string;
  gasName: string;
  gasAddress: string;
  gasAddressLongitude: number;
  gasAddressLatitude: number;
  lon: number;
  lat: number;
  km: number;
  /** The brand. */
  gasType: number | string;
  oilPriceList: FuelPriceRow[];
  /** The price of the grade that a list was asked for. */
  sortMoney?: number;
}
/** What the platform knows of an order. Regions and ways to pay are texts to show. */
export interface FuelPlatformOrder {
  orderId: string;
  orderTime: string;
  payTime: string;
  gasName: string;
  province: string;
  city: string;
  county: string;
  oilNo: string;
  gunNo: string | number;
  litre: string | number;
  amountPay: string | number;
  amountDiscounts: string | number;
  couponId: string;
  payType: string;
  orderStatusName: string;
}
export const PAID = '已支付';

declare module './url' {
  interface UserService {
    /** The fields are folders of the address, each behind its name. */
    'Jiayou/latLngGasList'(sent: { state: string; cityName: string; district: string; lng: string; lat: string }): { list: FuelStation[] };
  }
}

export type Region = NonNullable<Awaited<ReturnType<typeof addressAt>>>;
/** Fields as folders of an address: /lng/104.1/lat/30.6 */
export const folders = (fields: Record<string, string | number>) =>
  Object.entries(fields).map(([name, value]) => `/${name}/${encodeURIComponent(value)}`).join('');

/** The stations around a position; nothing when no answer came. Some cities have no districts, and no folder may be empty. */
export async function stationsAround({ lng, lat }: Position, { province, city, district }: Region) {
  const reply = await _getGasList('', folders({ state: province, cityName: city, district: district || city, lng, lat }), 'Jiayou/latLngGasList');
  // Where they are may come as texts.
  for (const station of reply?.list ?? []) {
    station.gasAddressLongitude = Number(station.gasAddressLongitude);
    station.gasAddressLatitude = Number(station.gasAddressLatitude);
  }
  return reply;
}

interface PlatformReply<Row> { code?: number | string; msg?: string; result?: Row[] }
interface Prices { gasId: string | number; oilPriceList: FuelPriceRow[] }

const MS = 1000;
/** The fuel platform, as one page asks it: all its requests carry the second in which the page started. The host adds which app asks, and signs, for a user's own number only. */
export function useFuelPlatform() {
  const timestamp = String(Math.floor(Date.now() / MS) * MS);
  async function _askFuel<Row>(path: string, fields: Record<string, string>, saysWhy = true) {
    const { reply, failure } = await request<PlatformReply<Row>>({ url: `/fuel/services/v3/${path}?${new URLSearchParams({ ...fields, timestamp })}`, headers: loginHeaders() });
    const answer: PlatformReply<Row> | undefined = reply ?? (failure?.body?.msg ? failure.body : undefined);
    const isGranted = Number(answer?.code) === 200;
    if (!isGranted && saysWhy) sayUnlessTold(answer?.msg ?? '');
    return { isSilent: !answer, rows: isGranted ? answer?.result || [] : undefined };
  }

  return {
    /** The stations that the platform has a price for, at the prices of today. `silent`: it doesn't answer at all. */
    async withLivePrices(stations: FuelStation[], tel: string): Promise<FuelStation[] | 'silent' | 'refused'> {
      if (!stations.length) return [];
      // The prices come even after a refused login.
      const login = await _askFuel('begin/platformLoginSimpleAppV4', { platformCode: tel }, false);
      if (login.isSilent) return 'silent';
      const { rows } = await _askFuel<Prices>('gas/queryPriceByPhone', { gasIds: stations.map(({ gasId }) => `${gasId},`).join(''), phone: tel });
      if (!rows) return 'refused';
      return stations.flatMap(station => rows
        .filter(({ gasId }) => String(gasId) === String(station.gasId))
        .map(({ oilPriceList }) => ({ ...station, oilPriceList })));
    },
    /** The user's orders; `isSilent` when no answer came. */
    orders: (tel: string, saysWhy = true) => _askFuel<FuelPlatformOrder>('orderws/platformOrderInfoV2', { pageIndex: '1', pageSize: '100', phone: tel }, saysWhy),
  };
}
