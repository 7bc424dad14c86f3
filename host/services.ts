import { createHash } from 'node:crypto';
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
import { forward, NoAnswer } from './forward';
import { setting } from './settings';
import { store } from './storage';

export interface Service {
  /** The setting that holds the real server's address. */
  setting: string;
  /** Answers in its place while there is none. */
  standin: Hono;
  /** What only the host knows and adds to the address: a key, a signature. */
  sign?: (address: URL) => void;
  /** Speaks to the real server where forwarding is not enough. */
  real?: (c: Context) => Promise<Response>;
}

const platformType = () => setting('FUEL_PLATFORM_TYPE') ?? '';
/** The fuel platform knows the app by its key, and a request by the digest of all that it says. */
function signFuel({ pathname, searchParams }: URL) {
  searchParams.set('app_key', setting('FUEL_APP_KEY') ?? '');
  searchParams.set(pathname.endsWith('/platformOrderInfoV2') ? 'orderSource' : 'platformType', platformType());
  searchParams.delete('sign');
  searchParams.sort();
  const secret = setting('FUEL_APP_SECRET') ?? '';
  const said = [...searchParams].map(([name, value]) => name + value).join('');
  searchParams.set('sign', createHash('md5').update(secret + said + secret).digest('hex'));
}

/** The fuel platform's pay pages stay on their own origin. The host sends the user there, and says from which app. */
async function openFuelPages(c: Context, address: string) {
  const { pathname, searchParams } = new URL(c.req.url);
  const query = new URLSearchParams([['platformType', platformType()], ...searchParams]);
  return c.redirect(`${setting(address)!.replace(/\/$/, '')}${pathname.replace(/^\/[^/]*/, '')}?${query}`);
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
  const answer = await fetch(page, { headers, redirect: 'manual' }).catch(() => { throw new NoAnswer(); });
  const next = answer.headers.get('location');
  if (next) return c.redirect(String(new URL(next, page)));
  return c.html((await answer.text()).replace(/<head[^>]*>/i, head => `${head}<base href="${page}">`));
}

/** The dashcam has one address; behind the name of its hotspot stands the path that is meant for it. */
function askDashcam(c: Context) {
  const { pathname, search } = new URL(c.req.url);
  return forward(c, new URL(setting('DASHCAM')!.replace(/\/$/, '') + pathname.replace(/^\/hotspot\/[^/]*/, '') + search));
}

/** Every server that the app can reach, by the first folder of its addresses. */
export const services: Record<string, Service> = {
  user: { setting: 'USER_SERVICE', standin: user },
  cloud: { setting: 'DASHCAM_CLOUD', standin: cloud },
  /** The dashcam whose hotspot the phone is on. A real one answers while this machine is on it. */
  hotspot: { setting: 'DASHCAM', standin: hotspot, real: askDashcam },
  carwash: { setting: 'CARWASH_SERVICE', standin: carwash },
  picture: { setting: 'PICTURE_HOST', standin: picture },
  web: { setting: 'WEB_HOST', standin: web },
  map: { setting: 'MAP_SERVICE', standin: map, sign: ({ searchParams }) => searchParams.set('key', setting('MAP_KEY') ?? '') },
  fuel: { setting: 'FUEL_SERVICE', standin: fuel, sign: signFuel },
  fuelpay: { setting: 'FUEL_PAY_PAGES', standin: fuelPay, real: c => openFuelPages(c, 'FUEL_PAY_PAGES') },
  'fuelpay-older': { setting: 'FUEL_OLDER_PAY_PAGES', standin: fuelPay, real: c => openFuelPages(c, 'FUEL_OLDER_PAY_PAGES') },
  charging: { setting: 'CHARGING_PARTNER', standin: charging, real: openChargingPage },
  storage: { setting: 'STORAGE_ENDPOINT', standin: storeHere, real: store },
  /** Any outside server: the app only asks whether it can be reached. */
  reach: { setting: 'REACH_SERVICE', standin: new Hono().get('/', c => c.json({})) },
  /** On a phone the payment apps talk to their own servers. In a browser their stand-ins do it here. */
  alipay: { setting: 'ALIPAY_SERVICE', standin: alipay },
  wxpay: { setting: 'WXPAY_SERVICE', standin: wxpay },
  wechat: {
    setting: 'WECHAT_SERVICE', standin: wechat,
    sign({ pathname, searchParams }) {
      if (!pathname.endsWith('/access_token')) return;
      searchParams.set('appid', setting('WECHAT_APP_ID') ?? '');
      searchParams.set('secret', setting('WECHAT_APP_SECRET') ?? '');
    },
  },
};
