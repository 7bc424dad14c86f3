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
import { openChargingPage } from './charging';
import { carryFile } from './files';
import { addressAt, forward } from './forward';
import { askFuelPlatform, openFuelPages } from './fuel';
import { askCityOfPhone } from './ip-city';
import { setting } from './settings';
import { store } from './storage';

export interface Service {
  /** The setting that holds the real server's address. */
  setting: string;
  /** Answers in its place while there is none, but never a real user. */
  standin: Hono;
  /** What a real user hears while there is none. Unless it stands here, nothing at all. */
  ifMissing?: (c: Context) => Response;
  /** What the app asks of it, as routes behind its name. Left out where all that the server has is public: it may show more to the machine of this host. */
  asked?: string[];
  /** The app changes something there, so a request that a browser repeats is carried on once. */
  changes?: true;
  /** What only the host knows and adds to the address, such as a key. */
  sign?: (address: URL) => void;
  /** Speaks to the real server where forwarding is not enough. */
  real?: (c: Context) => Promise<Response>;
}

/** Nobody is to wonder whether money has gone to a server that isn't there. */
const notPaid = (c: Context) => c.json({ paid: false });

/** The dashcam has one address; behind the name of its hotspot stands the path that is meant for it. */
const askDashcam = (c: Context) => forward(c, addressAt(setting('DASHCAM')!, c, 2));

/** Every server that the app can reach, by the first folder of its addresses. */
export const services: Record<string, Service> = {
  user: { setting: 'USER_SERVICE', standin: user, asked: ['razo51/*'], changes: true },
  cloud: { setting: 'DASHCAM_CLOUD', standin: cloud, asked: ['common/*', 'device/*', 'Device/*', 'user/*', 'v2/*'], changes: true },
  /** The dashcam whose hotspot the phone is on. A real one answers while this machine is on it. */
  hotspot: { setting: 'DASHCAM', standin: hotspot, asked: [':wifi/device/', ':wifi/file/*'], real: askDashcam, changes: true },
  carwash: { setting: 'CARWASH_SERVICE', standin: carwash, asked: ['wash/*'], changes: true },
  picture: { setting: 'PICTURE_HOST', standin: picture },
  /** Live pictures, parking photos and goods of outside shops. */
  files: { setting: 'VITE_FILE_HOSTS', standin: new Hono(), real: carryFile },
  /** The company's pages run under their own address, where they find what they keep. */
  web: { setting: 'VITE_WEB_HOST', standin: web, real: async c => c.redirect(addressAt(`${setting('VITE_WEB_SCHEME') ?? 'https:'}//${setting('VITE_WEB_HOST')}`, c).href) },
  map: { setting: 'MAP_SERVICE', standin: map, asked: ['v3/*'], sign: ({ searchParams }) => searchParams.set('key', setting('MAP_KEY') ?? '') },
  fuel: { setting: 'FUEL_SERVICE', standin: fuel, real: askFuelPlatform },
  fuelpay: { setting: 'FUEL_PAY_PAGES', standin: fuelPay, real: openFuelPages('FUEL_PAY_PAGES') },
  'fuelpay-older': { setting: 'FUEL_OLDER_PAY_PAGES', standin: fuelPay, real: openFuelPages('FUEL_OLDER_PAY_PAGES') },
  charging: { setting: 'CHARGING_PARTNER', standin: charging, real: openChargingPage },
  storage: { setting: 'STORAGE_ENDPOINT', standin: storeHere, real: store },
  /** Any outside server: the app only asks whether it can be reached, and whoever reaches this host has a network. Its address is complete. */
  reach: { setting: 'REACH_SERVICE', standin: new Hono().get('*', c => c.json({})), ifMissing: c => c.json({}), real: c => forward(c, new URL(new URL(c.req.url).search, setting('REACH_SERVICE'))) },
  ipcity: { setting: 'IP_CITY_SERVICE', standin: new Hono().get('*', c => c.json({ city_code: '510100' })), real: askCityOfPhone },
  /** On a phone the payment apps talk to their own servers. In a browser their stand-ins do it here. */
  alipay: { setting: 'ALIPAY_SERVICE', standin: alipay, ifMissing: notPaid, asked: ['pay'], changes: true },
  wxpay: { setting: 'WXPAY_SERVICE', standin: wxpay, ifMissing: notPaid, asked: ['pay'], changes: true },
  wechat: {
    setting: 'WECHAT_SERVICE', standin: wechat, asked: ['sns/*'],
    sign({ pathname, searchParams }) {
      if (!pathname.endsWith('/access_token')) return;
      searchParams.set('appid', setting('WECHAT_APP_ID') ?? '');
      searchParams.set('secret', setting('WECHAT_APP_SECRET') ?? '');
    },
  },
};
