import { Hono } from 'hono';
import type { FuelPlatformOrder, FuelPriceRow, FuelStation } from '@/widget/script/fuel';
import type { FuelQuotaDeduction } from '@/screens/energy/fuel/requests';
import type { UserService } from '@/widget/script/url';
import type { Answers } from './answers';
import { spotAway } from './merchants';
import { timeText } from './money';
import { accounts, accountUser, table } from './world';

const names = ['中国石油天府加油站', '中国石化剑南加油站', '壳牌高新加油站', '顺源加油站', '中国石油锦江加油站', '中国石化会展加油站', '民丰加油站'];
const brands = [1, 2, 3, 4, 1, 2, 5];
const streets = ['武侯区天府大道北段', '锦江区东大街', '高新区天府三街', '成华区二仙桥东路', '武侯区科华南路', '双流区航空港大道', '青羊区光华大道一段'];

const grades: [oilNo: number, price: number][] = [[92, 7.68], [95, 8.21], [98, 9.35], [0, 7.32]];
const PUMPS = 3;
/** Not every station has 98 or diesel. At one the last two pumps for 92 have a price of their own, and one tells no pumps at all. */
function priceRows(i: number, off: number): FuelPriceRow[] {
  const cheaper = off + i * 7 % 10 * 0.03;
  const offered = grades.filter(([oilNo]) => !(oilNo === 98 && i % 4 === 3) && !(oilNo === 0 && i % 3 === 2));
  const rows = offered.map(([oilNo, price], place): FuelPriceRow => ({
    oilNo, oilName: `${oilNo}#`, priceOfficial: price, priceYfq: Number((price - cheaper).toFixed(2)),
    gunNos: i === NO_PUMPS ? [] : Array.from({ length: PUMPS }, (_, gun) => ({ gunNo: place * PUMPS + gun + 1 })),
  }));
  return i === TWO_PRICES ? [...rows, { ...rows[0]!, priceYfq: Number((rows[0]!.priceYfq - 0.1).toFixed(2)), gunNos: [{ gunNo: 21 }, { gunNo: 22 }] }] : rows;
}
const TWO_PRICES = 4, NO_PUMPS = 5;

/** How many stations there are around any position. A test can put another number here. */
export const stationCount = table(() => [42]);
const FIRST_ID = 1000;

/** Stations in a spiral around the position that was asked for, from 300 m to more than 50 km. */
export function stationsNear(lng: number, lat: number): FuelStation[] {
  return Array.from({ length: stationCount[0]! }, (_, i) => {
    const km = 0.3 + i * 0.25 + i * i * 0.025;
    const { lng: lon, lat: there } = spotAway({ lng, lat }, km, i * 2.4);
    return {
      gasId: `GS${FIRST_ID + i}`, gasName: names[i % names.length]!, gasAddress: `${streets[i % streets.length]}${i * 8 + 6}号`, gasType: brands[i % brands.length]!,
      gasAddressLongitude: lon, gasAddressLatitude: there, lon, lat: there, km: Number(km.toFixed(2)), oilPriceList: priceRows(i, 0.2),
    };
  });
}
const placeOf = (gasId: string) => Number(gasId.slice(2)) - FIRST_ID;
/** What users of the app pay at a station today. */
export const pricesOf = (gasId: string) => placeOf(gasId) >= 0 ? priceRows(placeOf(gasId), 0.45) : [];
export const stationName = (gasId: string) => names[placeOf(gasId) % names.length] ?? '';

interface Ordered extends FuelPlatformOrder { tel: string }
const city = { province: '四川省', city: '成都市', county: '武侯区' };
const CHEAPER = 0.45;
function order(tel: string, place: number, daysAgo: number, amount: number, more: Partial<FuelPlatformOrder> = {}): Ordered {
  const [oilNo, price] = grades[place % 2]!;
  const litres = amount / price;
  const off = (litres * CHEAPER).toFixed(2);
  return {
    tel, orderId: `YF2026${100200 + place}`, orderTime: timeText(daysAgo), payTime: timeText(daysAgo), gasName: names[place % names.length]!, ...city, oilNo: `${oilNo}#`, gunNo: place % 6 + 1,
    litre: litres.toFixed(2), amountPay: (amount - Number(off)).toFixed(2), amountDiscounts: off, couponId: '', payType: '微信支付', orderStatusName: '已支付', ...more,
  };
}
/** The platform's orders, the newest first. It knows its users by their phone number. */
export const fuelOrders = table<Ordered>(() => {
  const { tel } = accountUser('owner');
  return [
    order(tel, 1, 3, 300),
    order(tel, 2, 9, 200, { payType: '支付宝', couponId: 'C20', amountDiscounts: '31.72', amountPay: '168.28' }),
    order(tel, 3, 16, 260, { orderStatusName: '未支付', payTime: '', payType: '' }),
    order(tel, 4, 24, 350),
    order(tel, 5, 41, 200, { orderStatusName: '已退款' }),
    order(accountUser('partner').tel, 6, 5, 400),
  ];
});

/** The codes by which the pay page knows who comes from the app. */
const codes = table<{ code: string; tel: string }>(() => []);
export const telOf = (code: string | undefined) => codes.find(one => one.code === code)?.tel;

const quotas: Record<string, { money: string; list: FuelQuotaDeduction[] }> = {
  [accounts.owner]: {
    money: '500.00', list: [
      { orderTime: timeText(3), orderId: 'YF2026100201', amountPay: '120.00' }, { orderTime: timeText(24), orderId: 'YF2026100204', amountPay: '85.50' },
    ],
  },
};

export const fuelAnswers = {
  'Jiayou/latLngGasList': ({ lng, lat }) => ({ list: stationsNear(Number(lng), Number(lat)).map(({ oilPriceList, ...station }) => ({ ...station, oilPriceList: oilPriceList.map(({ gunNos: _, ...row }) => row) })) }),
  'Jiayou/gasInfo': ({ gasIds }) => ({ list: pricesOf(gasIds) }),
  'Jiayou/getSecretCode': (_, { user }) => {
    if (!user) return { code: 401 };
    const code = crypto.randomUUID();
    codes.push({ code, tel: user.tel });
    return { code: 200, result: code };
  },
  'Jiayou/allowGas': () => ({}),
  'Jiayou/jiaYouKouKuan': (_, { user }) => quotas[user?.guid ?? ''] ?? { money: '0.00', list: [] },
} satisfies Partial<Answers<UserService>>;

/** The fuel platform itself, whose prices are a little lower than the list's. It has none for every ninth station. */
export const fuel = new Hono()
  .post('/services/v3/begin/platformLoginSimpleAppV4', c => c.json({ code: 200, result: {} }))
  .post('/services/v3/gas/queryPriceByPhone', c => {
    const ids = (c.req.query('gasIds') ?? '').split(',').filter(Boolean);
    return c.json({ code: 200, result: ids.filter(id => placeOf(id) % 9 !== 8).map(gasId => ({ gasId, oilPriceList: pricesOf(gasId).map(({ gunNos: _, ...row }) => row) })) });
  })
  .post('/services/v3/orderws/platformOrderInfoV2', c => {
    const phone = c.req.query('phone');
    return c.json({ code: 200, result: fuelOrders.filter(({ tel }) => tel === phone).map(({ tel: _, ...row }) => row) });
  });
