import { type Context, Hono } from 'hono';
import { carwash, cloud, user } from '../standin/services';
import { charging } from '../standin/charging';
import { alipay, wxpay } from '../standin/payment';
import { fuel } from '../standin/fuel';
import { fuelPay } from '../standin/fuel-pay';
import { hotspot } from '../standin/dashcams/hotspot';
import { map } from '../standin/map';
import { picture } from '../standin/pictures';
import { store as storeHere } from '../standin/storage';
import { web } from '../standin/web';
import { wechat } from '../standin/wechat';
import { addressAt, forward, giveUp, PATIENCE_MS } from './forward';
import { askFuelPlatform, openFuelPages } from './fuel';
import { askCityOfPhone } from './ip-city';
import { MOST_READ, readUpTo } from './limits';
import { setting } from './settings';
import { store } from './storage';

export interface Service {
  /** The setting that holds the real server's address. */
  setting: string;
  /** Answers in its place while there is none, but never a real user. */
  standin: Hono;
  /** What a real user hears while there is none. Unless it stands here, nothing at all. */
  ifMissing?: (c: Context) => Response;
  /** The app changes something there, so a request that a browser repeats is carried on once. */
  changes?: true;
  /** What only the host knows and adds to the address, such as a key. */
  sign?: (address: URL) => void;
  /** Speaks to the real server where forwarding is not enough. */
  real?: (c: Context) => Promise<Response>;
}

/**
 * The charging partner reads from the User-Agent who opens its page, and a browser can't change that. So the host fetches the page;
 * what the page asks for next comes from the partner itself. No other server gets to know that text.
 */
async function openChargingPage(c: Context) {
  const { url = '', seq = '' } = c.req.query();
  const partner = new URL(setting('CHARGING_PARTNER')!);
  const page = new URL(url, partner);
  if (page.origin !== partner.origin) return c.text('这个页面不属于充电服务商。', 404);
  const headers = { 'Content-Type': 'application/json;charset=utf-8', 'User-Agent': `${c.req.header('user-agent')} ${seq}` };
  const answer = await fetch(page, { headers, redirect: 'manual', signal: AbortSignal.timeout(PATIENCE_MS) }).catch(giveUp);
  const next = answer.headers.get('location');
  if (next) return c.redirect(String(new URL(next, page)));
  const content = await readUpTo(MOST_READ, answer.body).catch(giveUp) ?? giveUp();
  return c.html(String(content).replace(/<head[^>]*>/i, head => `${head}<base href="${page}">`));
}

/** Nobody is to wonder whether money has gone to a server that isn't there. */
const notPaid = (c: Context) => c.json({ paid: false });

/** The dashcam has one address; behind the name of its hotspot stands the path that is meant for it. */
const askDashcam = (c: Context) => forward(c, addressAt(setting('DASHCAM')!, c, 2));

/** Every server that the app can reach, by the first folder of its addresses. */
export const services: Record<string, Service> = {
  user: { setting: 'USER_SERVICE', standin: user, changes: true },
  cloud: { setting: 'DASHCAM_CLOUD', standin: cloud, changes: true },
  /** The dashcam whose hotspot the phone is on. A real one answers while this machine is on it. */
  hotspot: { setting: 'DASHCAM', standin: hotspot, real: askDashcam, changes: true },
  carwash: { setting: 'CARWASH_SERVICE', standin: carwash, changes: true },
  picture: { setting: 'PICTURE_HOST', standin: picture },
  web: { setting: 'WEB_HOST', standin: web },
  map: { setting: 'MAP_SERVICE', standin: map, sign: ({ searchParams }) => searchParams.set('key', setting('MAP_KEY') ?? '') },
  fuel: { setting: 'FUEL_SERVICE', standin: fuel, real: askFuelPlatform },
  fuelpay: { setting: 'FUEL_PAY_PAGES', standin: fuelPay, real: openFuelPages('FUEL_PAY_PAGES') },
  'fuelpay-older': { setting: 'FUEL_OLDER_PAY_PAGES', standin: fuelPay, real: openFuelPages('FUEL_OLDER_PAY_PAGES') },
  charging: { setting: 'CHARGING_PARTNER', standin: charging, real: openChargingPage },
  storage: { setting: 'STORAGE_ENDPOINT', standin: storeHere, real: store },
  /** Any outside server: the app only asks whether it can be reached, and whoever reaches this host has a network. Its address is complete. */
  reach: { setting: 'REACH_SERVICE', standin: new Hono().get('*', c => c.json({})), ifMissing: c => c.json({}), real: c => forward(c, new URL(new URL(c.req.url).search, setting('REACH_SERVICE'))) },
  ipcity: { setting: 'IP_CITY_SERVICE', standin: new Hono().get('*', c => c.json({ city_code: '510100' })), real: askCityOfPhone },
  /** On a phone the payment apps talk to their own servers. In a browser their stand-ins do it here. */
  alipay: { setting: 'ALIPAY_SERVICE', standin: alipay, ifMissing: notPaid, changes: true },
  wxpay: { setting: 'WXPAY_SERVICE', standin: wxpay, ifMissing: notPaid, changes: true },
  wechat: {
    setting: 'WECHAT_SERVICE', standin: wechat,
    sign({ pathname, searchParams }) {
      if (!pathname.endsWith('/access_token')) return;
      searchParams.set('appid', setting('WECHAT_APP_ID') ?? '');
      searchParams.set('secret', setting('WECHAT_APP_SECRET') ?? '');
    },
  },
};
