/** Charging of electric cars: the user service's links, and the charging company's own pages. */
import { Hono } from 'hono';
import { html } from 'hono/html';
import type { ChargeStationDetail } from '@/screens/energy/charging/requests';
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse, slicePage } from './handlers';
import { createFormPage } from './html-pages';
import { calculateDistanceInKm, getPositionAtDistance } from './shops';
import { HOUR_MS, formatTime } from './times';
import { demoGuids, createResettableRows, type User } from './world';

const ORIGIN = 'https://charging.example';
/**
 * Stations are laid out around this point, and it also stands in for a position that is missing or
 * can't be read.
 */
const HOME = { lng: 104.0668, lat: 30.5728 };
const names = [
  '天府软件园充电站',
  '环球中心地下停车场充电站',
  '绿行超级充电站',
  '万象城P2充电站',
  '锦江宾馆目的地充电站',
  '会展中心公交快充站',
  '成都东站西广场停车楼新能源汽车公共充电示范站',
];
/**
 * Matches `names` by index, so both lists need the same length and order.
 */
const streets = [
  '武侯区天府五街200号',
  '高新区天府大道北段1700号',
  '锦江区东大街128号',
  '成华区双庆路8号',
  '锦江区人民南路二段80号',
  '武侯区世纪城路198号',
  '成华区邛崃山路333号成都东站西广场停车楼负一层',
];

/**
 * The distance depends on who asks, so it is left out here and added in each answer.
 */
interface Station extends Omit<ChargeStationDetail, 'distance'> {
  stationId: string;
}
/** Creates a station; some have only fast or slow piles. */
function createStation(i: number): Station {
  // Stations lie ever farther out, from 1.2 for the first to 19.18 for the thirtieth, so a wider
  // search finds more of them.
  const position = getPositionAtDistance(HOME, 1.2 + i * 0.62, i * 2.4);
  // The two remainders can't occur together, so no station lacks both kinds. Station 3 has no fast
  // piles and 2 slow ones; station 1 has 6 fast ones and no slow ones.
  const [fast, slow] = [i % 5 === 3 ? 0 : 4 + (i % 4) * 2, i % 5 === 1 ? 0 : 2 + (i % 3)];
  // Used as a switch: 0 makes the station fully occupied, and 1 lets half the piles be free,
  // rounded up.
  const free = i % 6 === 2 ? 0 : 1;
  // Gives `--` where there are no piles of that kind, and for some stations no prices at all.
  // Otherwise station 2 with a base of 1.1 costs 1.24. Rounding removes the stray digits of
  // floating-point sums.
  const price = (base: number, chargerCount: number) =>
    !chargerCount || i % 7 === 4 ? '--' : Number((base + (i % 5) * 0.07).toFixed(3));
  return {
    stationId: `CD${100 + i}`,
    stationName: names[i % names.length]! + (i < names.length ? '' : `${Math.floor(i / names.length) + 1}号区`),
    address: streets[i % streets.length]!,
    openTime: i % 3 ? '00:00-24:00' : '07:00-22:30',
    stationLng: position.lng,
    stationLat: position.lat,
    directFreeCount: free && Math.ceil(fast / 2),
    directCount: fast,
    alternateFreeCount: free && Math.ceil(slow / 2),
    alternateCount: slow,
    directFeeRemark: price(1.1, fast),
    originalDirectFeeRemark: price(1.4, fast),
    alternateFeeRemark: price(0.85, slow),
    originalAlternateFeeRemark: price(1, slow),
    directServicePriceRemark: price(0.4, fast),
    originalDirectServicePriceRemark: price(0.7, fast),
    alternateServicePriceRemark: price(0.25, slow),
    originalAlternateServicePriceRemark: price(0.4, slow),
    directElecPriceRemark: price(0.7, fast),
    alternateElecPriceRemark: price(0.6, slow),
  };
}
const stations = Array.from({ length: 30 }, (_, i) => createStation(i));
const parseStationPosition = (lonlat = '') => {
  // Expects longitude, then latitude. Empty text, a missing part or a part that is no number gives
  // 0 or NaN, and `HOME` is used.
  const [lng, lat] = lonlat.split(',').map(Number);
  return lng && lat ? { lng, lat } : HOME;
};
/**
 * Turned back into a number after rounding, because the search compares and sorts by it.
 */
const distanceTo = (lonlat: string, { stationLng, stationLat }: Station) =>
  Number(
    calculateDistanceInKm(parseStationPosition(lonlat), { lng: Number(stationLng), lat: Number(stationLat) }).toFixed(
      3,
    ),
  );

/** QR code of the only pile that works here. */
export const CHARGER_CODE = 'CD-1001';
/**
 * Energy is worked out from time alone at this constant power; nothing is metered.
 */
const KILOWATTS = 60;
const YUAN_PER_KWH = 1.1;
interface ChargingSession {
  id: number;
  user: string;
  start: number;
  /**
   * Missing while the charge runs; this alone tells a running charge from a finished one.
   */
  end?: number;
}
/**
 * The sample charge lasted 0.6 hours, which makes 36 kWh and 39.60 yuan.
 */
export const chargingSessions = createResettableRows<ChargingSession>(() => [
  { id: 1, user: demoGuids.owner, start: Date.now() - 50 * HOUR_MS, end: Date.now() - 49.4 * HOUR_MS },
]);
/** Users by the `seq` in links to the charging partner's pages. */
const visits = createResettableRows<{ seq: string; user: string }>(() => []);

function createPartnerLink({ guid: user }: User, path: string) {
  // The partner's pages know the user only by this value, so it has to be recorded in `visits`
  // before the link is of use.
  const seq = crypto.randomUUID().replaceAll('-', '');
  visits.push({ seq, user });
  return { data: { url: `${ORIGIN}/${path}`, seq } };
}
/**
 * Relies on there being one running charge for each user, which starting a charge takes care of.
 */
const findRunningSession = (user: string | undefined) => chargingSessions.find(one => one.user === user && !one.end);
const PAGE_SIZE = 10;

export const chargingHandlers = {
  'Cdianapi/queryStationSummaries': ({ lonlat, distance, chargeType, pageNo }) => {
    // Type 1 asks for fast piles, anything else for slow ones, and a count of 0 drops the station.
    // Sorting comes before slicing, so that the first page holds the nearest stations.
    const found = stations
      .filter(one => (chargeType === '1' ? one.directCount : one.alternateCount))
      .map(one => ({ ...one, distance: distanceTo(lonlat, one) }))
      .filter(one => one.distance <= Number(distance))
      .toSorted((a, b) => a.distance - b.distance);
    return { data: { stationInfos: slicePage(found, pageNo, PAGE_SIZE) } };
  },
  'Cdianapi/queryStationDetail': ({ lonlat, stationId }) => {
    const found = stations.find(one => one.stationId === stationId);
    return found ? { data: { ...found, distance: distanceTo(lonlat, found) } } : refuse('没有找到这个充电站');
  },
  'Cdianapi/getUnfinishedOrderUrl': (_, { user }) =>
    user && findRunningSession(user.guid) ? createPartnerLink(user, 'charge') : { data: { url: null } },
  'Cdianapi/getUserCenterUrl': (_, { user }) => (user ? createPartnerLink(user, 'centre') : refuse('请先登录')),
  'Cdianapi/getStartChargeUrl': ({ qrCode }, { user }) => {
    if (!user) return refuse('请先登录');
    if (qrCode !== CHARGER_CODE) return refuse('没有找到这个充电桩');
    // Scanning again during a charge starts no second one but leads back to the running one.
    if (!findRunningSession(user.guid))
      chargingSessions.push({ id: chargingSessions.length + 1, user: user.guid, start: Date.now() });
    return createPartnerLink(user, 'charge');
  },
} satisfies Partial<Handlers<UserService>>;

/**
 * The default end is the present moment, so a running charge grows with each look: after half an
 * hour it shows 30 kWh and 33.00 yuan.
 */
const energyOf = ({ start, end = Date.now() }: ChargingSession) => ((end - start) / HOUR_MS) * KILOWATTS;
const createSessionRow = (session: ChargingSession) =>
  html`<fieldset>
    <legend>${formatTime(session.start)}</legend>
    <label>${energyOf(session).toFixed(2)} 度 · ¥${(energyOf(session) * YUAN_PER_KWH).toFixed(2)}</label>
  </fieldset>`;

/** The charging partner's own pages: a running charge, which can be ended there, and the user's charges so far. */
export const chargingServer = new Hono().all('*', async c => {
  // The page is chosen by the `url` in the query and not by the path requested. One ending in
  // `/centre` shows the list of charges, any other the running charge.
  const { seq, url = '' } = c.req.query();
  const user = visits.find(one => one.seq === seq)?.user;
  if (!user) return c.html(createFormPage('充电', html`<h1>请先登录</h1>`));
  const runningSession = findRunningSession(user);
  if (url.endsWith('/centre'))
    return c.html(
      createFormPage(
        '个人中心',
        html`<h1>我的充电</h1>
          ${chargingSessions
            .filter(one => one.user === user)
            .toReversed()
            .map(createSessionRow)}`,
      ),
    );
  // Stands after the list of charges, which can be seen without a running one. A second attempt to
  // end a charge also stops here.
  if (!runningSession) return c.html(createFormPage('充电', html`<h1>没有进行中的充电</h1>`));
  // The form below names no address, so the browser posts to the page's own, and `seq` and `url`
  // come along in the query.
  if (c.req.method === 'POST') {
    // Set before the row is drawn, so that the energy and cost shown are the final ones.
    runningSession.end = Date.now();
    return c.html(
      createFormPage(
        '充电',
        html`<h1>充电已结束</h1>
          ${createSessionRow(runningSession)}
          <p>费用已从您的充电账户扣除。</p>`,
      ),
    );
  }
  return c.html(
    createFormPage(
      '充电',
      html`<h1>正在充电</h1>
        <p>充电桩 ${CHARGER_CODE}，${KILOWATTS}千瓦</p>
        ${createSessionRow(runningSession)}
        <form method="post"><button>结束充电</button></form>`,
    ),
  );
});
