/** Fuel stations, their prices and pumps, and the user's orders there. */
import { Hono } from 'hono';
import type { FuelQuotaDeduction } from '@/screens/energy/fuel/requests';
import type { FuelPlatformOrder, FuelPriceRow, FuelStation } from '@/widget/script/fuel';
import type { UserService } from '@/widget/script/url';
import { type Handlers, slicePage } from './handlers';
import { getPositionAtDistance } from './shops';
import { getTimeText } from './times';
import { demoGuids, getDemoUser, createResettableRows } from './world';

const names = [
  '中国石油天府加油站',
  '中国石化剑南加油站',
  '壳牌高新加油站',
  '顺源加油站',
  '中国石油锦江加油站',
  '中国石化会展加油站',
  '民丰加油站',
];
const brands = [1, 2, 3, 4, 1, 2, 5];
const streets = [
  '武侯区天府大道北段',
  '锦江区东大街',
  '高新区天府三街',
  '成华区二仙桥东路',
  '武侯区科华南路',
  '双流区航空港大道',
  '青羊区光华大道一段',
];

const grades: [oilNo: number, price: number][] = [
  [92, 7.68],
  [95, 8.21],
  [98, 9.35],
  [0, 7.32],
];
const PUMPS_PER_GRADE = 3;
/** Prices and pumps of a station. Some lack 98 or diesel; one has two prices for 92, one no pumps. */
function createPriceRows(i: number, discount: number): FuelPriceRow[] {
  const discountPerLitre = discount + ((i * 7) % 10) * 0.03;
  const offered = grades.filter(([oilNo]) => !(oilNo === 98 && i % 4 === 3) && !(oilNo === 0 && i % 3 === 2));
  const rows = offered.map(([oilNo, price], gradeIndex): FuelPriceRow => ({
    oilNo,
    oilName: `${oilNo}#`,
    priceOfficial: price,
    priceYfq: Number((price - discountPerLitre).toFixed(2)),
    gunNos:
      i === STATION_WITHOUT_PUMPS
        ? []
        : Array.from({ length: PUMPS_PER_GRADE }, (_, gun) => ({ gunNo: gradeIndex * PUMPS_PER_GRADE + gun + 1 })),
  }));
  if (i !== STATION_WITH_TWO_PRICES) return rows;
  return [
    ...rows,
    { ...rows[0]!, priceYfq: Number((rows[0]!.priceYfq - 0.1).toFixed(2)), gunNos: [{ gunNo: 21 }, { gunNo: 22 }] },
  ];
}
const STATION_WITH_TWO_PRICES = 4;
const STATION_WITHOUT_PUMPS = 5;

/** Number of stations around any position; tests can change it. */
export const stationCount = createResettableRows(() => [42]);
const FIRST_ID = 1000;

/** Stations in a spiral around the position that was asked for, from 300 m to more than 50 km. */
export function getStationsNear(lng: number, lat: number): FuelStation[] {
  return Array.from({ length: stationCount[0]! }, (_, i) => {
    const km = 0.3 + i * 0.25 + i * i * 0.025;
    const { lng: lon, lat: stationLat } = getPositionAtDistance({ lng, lat }, km, i * 2.4);
    return {
      gasId: `GS${FIRST_ID + i}`,
      gasName: names[i % names.length]!,
      gasAddress: `${streets[i % streets.length]}${i * 8 + 6}号`,
      gasType: brands[i % brands.length]!,
      gasAddressLongitude: lon,
      gasAddressLatitude: stationLat,
      lon,
      lat: stationLat,
      km: Number(km.toFixed(2)),
      oilPriceList: createPriceRows(i, 0.2),
    };
  });
}
const getStationIndex = (gasId: string) => Number(gasId.slice(2)) - FIRST_ID;
/** Prices at a station for users of the app. */
export const getStationPrices = (gasId: string) =>
  getStationIndex(gasId) >= 0 ? createPriceRows(getStationIndex(gasId), 0.45) : [];
export const getStationName = (gasId: string) => names[getStationIndex(gasId) % names.length] ?? '';

interface FuelOrder extends FuelPlatformOrder {
  tel: string;
}
const getPlace = (stationIndex: number) => ({
  province: '四川省',
  city: '成都市',
  county: streets[stationIndex % streets.length]!.slice(0, 3),
});
export const getStationPlace = (gasId: string) => getPlace(getStationIndex(gasId));
const YUAN_OFF_PER_LITRE = 0.45;
function createOrder(
  tel: string,
  index: number,
  daysAgo: number,
  amount: number,
  more: Partial<FuelPlatformOrder> = {},
): FuelOrder {
  const [oilNo, price] = grades[index % 2]!;
  const litres = amount / price;
  const discount = (litres * YUAN_OFF_PER_LITRE).toFixed(2);
  return {
    tel,
    orderId: `YF2026${100200 + index}`,
    orderTime: getTimeText(daysAgo),
    payTime: getTimeText(daysAgo),
    gasName: names[index % names.length]!,
    ...getPlace(index),
    oilNo: `${oilNo}#`,
    gunNo: (index % 6) + 1,
    litre: litres.toFixed(2),
    amountPay: (amount - Number(discount)).toFixed(2),
    amountDiscounts: discount,
    couponId: '',
    payType: '微信支付',
    orderStatusName: '已支付',
    ...more,
  };
}
/** The platform's orders by phone number, each user's newest first. */
export const fuelOrders = createResettableRows<FuelOrder>(() => {
  const { tel } = getDemoUser('owner');
  return [
    createOrder(tel, 1, 3, 300),
    createOrder(tel, 2, 9, 200, { payType: '支付宝', couponId: 'C20', amountDiscounts: '31.72', amountPay: '168.28' }),
    createOrder(tel, 3, 16, 260, { orderStatusName: '未支付', payTime: '', payType: '' }),
    createOrder(tel, 4, 24, 350),
    createOrder(tel, 5, 41, 200, { orderStatusName: '已退款' }),
    createOrder(getDemoUser('partner').tel, 6, 5, 400),
  ];
});

/** Codes that tell the payment page who the user is. The first belongs to the example of that page. */
const authCodes = createResettableRows(() => [{ code: 'example', tel: getDemoUser('owner').tel }]);
export const findTelByAuthCode = (code: string | undefined) => authCodes.find(one => one.code === code)?.tel;

const quotas: Record<string, { money: string; list: FuelQuotaDeduction[] }> = {
  [demoGuids.owner]: {
    money: '500.00',
    list: [
      { orderTime: getTimeText(3), orderId: 'YF2026100201', amountPay: '120.00' },
      { orderTime: getTimeText(24), orderId: 'YF2026100204', amountPay: '85.50' },
    ],
  },
};

export const fuelHandlers = {
  'Jiayou/latLngGasList': ({ lng, lat }) => ({
    list: getStationsNear(Number(lng), Number(lat)).map(({ oilPriceList, ...station }) => ({
      ...station,
      oilPriceList: oilPriceList.map(({ gunNos: _, ...row }) => row),
    })),
  }),
  'Jiayou/gasInfo': ({ gasIds }) => ({ list: getStationPrices(gasIds) }),
  'Jiayou/getSecretCode': (_, { user }) => {
    if (!user) return { code: 401 };
    const code = crypto.randomUUID();
    authCodes.push({ code, tel: user.tel });
    return { code: 200, result: code };
  },
  'Jiayou/allowGas': () => ({}),
  'Jiayou/jiaYouKouKuan': (_, { user }) => quotas[user?.guid ?? ''] ?? { money: '0.00', list: [] },
} satisfies Partial<Handlers<UserService>>;

/** The fuel platform's API. Its prices are lower than in the list; every ninth station has none. */
export const fuelServer = new Hono()
  .post('/services/v3/begin/platformLoginSimpleAppV4', c => c.json({ code: 200, result: {} }))
  .post('/services/v3/gas/queryPriceByPhone', c => {
    const ids = (c.req.query('gasIds') ?? '').split(',').filter(Boolean);
    return c.json({
      code: 200,
      result: ids
        .filter(id => getStationIndex(id) % 9 !== 8)
        .map(gasId => ({ gasId, oilPriceList: getStationPrices(gasId).map(({ gunNos: _, ...row }) => row) })),
    });
  })
  .post('/services/v3/orderws/platformOrderInfoV2', c => {
    const { phone, pageIndex = 1, pageSize = 10 } = c.req.query();
    const ownOrders = fuelOrders.filter(({ tel }) => tel === phone).map(({ tel: _, ...row }) => row);
    return c.json({ code: 200, result: slicePage(ownOrders, pageIndex, Number(pageSize)) });
  });
