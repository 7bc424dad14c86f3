import { showToastUnlessReported } from '@/engine/dialogs';
import { request } from '@/engine/http';
import type { lookUpAddress } from '@/engine/modules/map/places';
import type { Position } from '@/engine/phone';
import { hasPartner } from './partners';
import { _getGasList } from './url';
import { getLoginHeaders } from './user';

/** The price of one grade. `oilNo` is 0 for diesel. */
export interface FuelPriceRow {
  oilNo: number;
  oilName: string;
  /** The app's price; `priceOfficial` is the national list price. */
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
  /** Price of the grade that the list is filtered by. */
  sortMoney?: number;
}
/** An order from the fuel platform. Regions and payment methods are display texts. */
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
export const PAID_STATUS = '已支付';
export const ORDERS_PER_PAGE = 100;

declare module './server-types' {
  interface UserService {
    /** Fields are sent as path segments: /name/value. */
    'Jiayou/latLngGasList'(sent: { state: string; cityName: string; district: string; lng: string; lat: string }): {
      list: FuelStation[];
    };
  }
}

type AddressParts = NonNullable<Awaited<ReturnType<typeof lookUpAddress>>>;
/** Fields as path segments: /lng/104.1/lat/30.6 */
export const toPathSegments = (fields: Record<string, string | number>) =>
  Object.entries(fields)
    .map(([name, value]) => `/${name}/${encodeURIComponent(value)}`)
    .join('');

/**
 * Reply with the fuel stations near a position. A city without districts is sent as its own district, as no path
 * segment may be empty.
 */
export async function loadFuelStationsReply({ lng, lat }: Position, { province, city, district }: AddressParts) {
  const reply = await _getGasList(
    'Jiayou/latLngGasList',
    toPathSegments({ state: province, cityName: city, district: district || city, lng, lat }),
  );
  // Coordinates may come as text.
  for (const station of reply?.list ?? []) {
    station.gasAddressLongitude = Number(station.gasAddressLongitude);
    station.gasAddressLatitude = Number(station.gasAddressLatitude);
  }
  return reply;
}

interface PlatformReply<Row> {
  code?: number | string;
  msg?: string;
  result?: Row[];
}
interface Prices {
  gasId: string | number;
  oilPriceList: FuelPriceRow[];
}

const PRICES_MAX_AGE_MS = 60 * 60_000;
/** Whether the prices that were loaded then may have changed. */
export const arePricesOld = (loadedAt: number) => Date.now() - loadedAt > PRICES_MAX_AGE_MS;

/** The host adds the app's key, the time and the signature, only for the user's own phone number. */
async function requestPlatform<Row>(path: string, fields: Record<string, string>, showsReason = true) {
  const { reply, failure } = await request<PlatformReply<Row>>({
    url: `/fuel/services/v3/${path}?${new URLSearchParams(fields)}`,
    headers: getLoginHeaders(),
  });
  const body: PlatformReply<Row> | undefined = reply ?? failure?.body;
  const isGranted = Number(body?.code) === 200;
  if (!isGranted && showsReason) showToastUnlessReported(body?.msg ?? '');
  return { hasNoReply: Boolean(failure?.isUnanswered), rows: isGranted ? body?.result || [] : undefined };
}

export const fuelPlatform = {
  /**
   * Stations with today's prices; those without a price are left out. `silent`: no reply. Without the platform all
   * stations, as they are.
   */
  async loadLivePrices(
    stations: FuelStation[],
    tel: string,
    showsReason = true,
  ): Promise<FuelStation[] | 'silent' | 'refused'> {
    if (!stations.length || !hasPartner('fuel')) return stations;
    // The prices come after any reply, even if it refuses the login.
    const login = await requestPlatform('begin/platformLoginSimpleAppV4', { platformCode: tel }, false);
    if (login.hasNoReply) return 'silent';
    const { hasNoReply, rows } = await requestPlatform<Prices>(
      'gas/queryPriceByPhone',
      { gasIds: stations.map(({ gasId }) => `${gasId},`).join(''), phone: tel },
      showsReason,
    );
    if (!rows) return hasNoReply ? 'silent' : 'refused';
    return stations.flatMap(station =>
      rows
        .filter(({ gasId }) => String(gasId) === String(station.gasId))
        .map(({ oilPriceList }) => ({ ...station, oilPriceList })),
    );
  },
  /** The user's newest orders, up to 100; older ones are on the next pages. `hasNoReply` when no reply came. */
  loadOrders: (tel: string, showsReason = true, pageNumber = 1) =>
    requestPlatform<FuelPlatformOrder>(
      'orderws/platformOrderInfoV2',
      { pageIndex: String(pageNumber), pageSize: String(ORDERS_PER_PAGE), phone: tel },
      showsReason,
    ),
};
