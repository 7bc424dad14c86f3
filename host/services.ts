import { type Context, Hono } from 'hono';
import { chargingServer } from '../standin/charging';
import { hotspotServer } from '../standin/dashcams/hotspot';
import { fuelServer } from '../standin/fuel';
import { fuelPayServer } from '../standin/fuel-pay';
import { mapServer } from '../standin/map';
import { alipayServer, wxpayServer } from '../standin/payment';
import { pictureServer } from '../standin/pictures';
import { carWashServer, dashcamCloudServer, userServer } from '../standin/servers';
import { storageServer as storeHere } from '../standin/storage';
import { webServer } from '../standin/web';
import { wechatServer } from '../standin/wechat';
import { redirectToChargingPage } from './charging';
import { buildServerUrl, forward } from './forward';
import { requestFuelPlatform, createFuelPageRedirect } from './fuel';
import { findCityByIp } from './ip-city';
import { proxyFile } from './remote-files';
import { setting } from './settings';
import { uploadFile } from './storage';

export interface ProxiedServer {
  /** Name of the setting with the real server's URL. */
  setting: string;
  /** Replaces a missing server, but never for real users. */
  standin: Hono;
  /** Response to real users if the server is missing. Default: no answer. */
  ifMissing?: (c: Context) => Response;
  /** Paths that may be requested; default: all. Servers that trust this host more than a phone must list theirs. */
  asked?: string[];
  /** Requests may change data, so repeated ones are forwarded only once. */
  changes?: true;
  /** Adds secrets to the URL, such as an API key. */
  sign?: (url: URL) => void;
  /** Custom handler, where plain forwarding isn't enough. */
  real?: (c: Context) => Promise<Response>;
}

/** Without a payment server the answer is "not paid", not an error. */
const respondNotPaid = (c: Context) => c.json({ paid: false });

/** Forwards to the dashcam without the first two path segments, `hotspot` and the Wi-Fi's name. */
const forwardToDashcam = (c: Context) => forward(c, buildServerUrl(setting('DASHCAM')!, c, 2));

/** All servers that the app can reach, by the first segment of the path. */
export const services: Record<string, ProxiedServer> = {
  user: { setting: 'USER_SERVICE', standin: userServer, asked: ['razo51/*'], changes: true },
  cloud: { setting: 'DASHCAM_CLOUD', standin: dashcamCloudServer, asked: ['common/*', 'device/*', 'Device/*', 'user/*', 'v2/*'], changes: true },
  /** The dashcam whose Wi-Fi the phone uses. A real one needs this machine on its Wi-Fi. */
  hotspot: { setting: 'DASHCAM', standin: hotspotServer, asked: [':wifi/device/', ':wifi/file/*'], real: forwardToDashcam, changes: true },
  carwash: { setting: 'CARWASH_SERVICE', standin: carWashServer, asked: ['wash/*'], changes: true },
  picture: { setting: 'PICTURE_HOST', standin: pictureServer },
  /** Files on other hosts that a page may not read itself: live video, parking photos, pictures of other shops' goods. */
  files: { setting: 'VITE_FILE_HOSTS', standin: new Hono(), real: proxyFile },
  /** Redirected, not proxied: the company's pages need the storage of their origin. */
  web: { setting: 'VITE_WEB_HOST', standin: webServer, real: async c => c.redirect(buildServerUrl(`${setting('VITE_WEB_SCHEME') ?? 'https:'}//${setting('VITE_WEB_HOST')}`, c).href) },
  map: { setting: 'MAP_SERVICE', standin: mapServer, asked: ['v3/*'], sign: ({ searchParams }) => searchParams.set('key', setting('MAP_KEY') ?? '') },
  fuel: { setting: 'FUEL_SERVICE', standin: fuelServer, real: requestFuelPlatform },
  fuelpay: { setting: 'FUEL_PAY_PAGES', standin: fuelPayServer, real: createFuelPageRedirect('FUEL_PAY_PAGES') },
  'fuelpay-older': { setting: 'FUEL_OLDER_PAY_PAGES', standin: fuelPayServer, real: createFuelPageRedirect('FUEL_OLDER_PAY_PAGES') },
  charging: { setting: 'CHARGING_PARTNER', standin: chargingServer, real: redirectToChargingPage },
  storage: { setting: 'STORAGE_ENDPOINT', standin: storeHere, real: uploadFile },
  /** Used only to test the network, so without a setting this host answers. The setting is a complete URL. */
  reach: { setting: 'REACH_SERVICE', standin: new Hono().get('*', c => c.json({})), ifMissing: c => c.json({}), real: c => forward(c, new URL(new URL(c.req.url).search, setting('REACH_SERVICE'))) },
  ipcity: { setting: 'IP_CITY_SERVICE', standin: new Hono().get('*', c => c.json({ city_code: '510100' })), real: findCityByIp },
  /** The company's payment gateways, since a browser can't open the payment apps. */
  alipay: { setting: 'ALIPAY_SERVICE', standin: alipayServer, ifMissing: respondNotPaid, asked: ['pay'], changes: true },
  wxpay: { setting: 'WXPAY_SERVICE', standin: wxpayServer, ifMissing: respondNotPaid, asked: ['pay'], changes: true },
  wechat: {
    setting: 'WECHAT_SERVICE', standin: wechatServer, asked: ['sns/*'],
    sign({ pathname, searchParams }) {
      if (!pathname.endsWith('/access_token')) return;
      searchParams.set('appid', setting('WECHAT_APP_ID') ?? '');
      searchParams.set('secret', setting('WECHAT_APP_SECRET') ?? '');
    },
  },
};
