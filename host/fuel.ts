import { createHash } from 'node:crypto';
import type { Context, MiddlewareHandler } from 'hono';
import { addressAt, giveUp, PATIENCE_MS } from './forward';
import { refuse, type Users } from './logins';
import { setting } from './settings';

const platformType = () => setting('FUEL_PLATFORM_TYPE') ?? '';

/** The fuel platform knows the app by its key, and a request by the digest of all that it says. */
export function signFuel({ pathname, searchParams }: URL) {
  searchParams.set('app_key', setting('FUEL_APP_KEY') ?? '');
  searchParams.set(pathname.endsWith('/platformOrderInfoV2') ? 'orderSource' : 'platformType', platformType());
  searchParams.delete('sign');
  searchParams.sort();
  const secret = setting('FUEL_APP_SECRET') ?? '';
  const said = [...searchParams].map(([name, value]) => name + value).join('');
  searchParams.set('sign', createHash('md5').update(secret + said + secret).digest('hex'));
}

/** All that the app asks of the platform, and which field says for whom. */
const asked: Record<string, string | undefined> = {
  '/fuel/services/v3/begin/platformLoginSimpleAppV4': 'platformCode',
  '/fuel/services/v3/gas/queryPriceByPhone': 'phone',
  '/fuel/services/v3/orderws/platformOrderInfoV2': 'phone',
};

/** The platform believes a signed request whoever it names. So users get only their own number signed. */
export const onlyOwnNumber = (users: Users): MiddlewareHandler => async (c, next) => {
  const field = asked[c.req.path];
  if (!field) return c.notFound();
  const { searchParams } = new URL(c.req.url);
  const named = ['phone', 'platformCode'].flatMap(name => searchParams.getAll(name));
  const { status, msg, tel: own } = await users.telOf(c) ?? {};
  if (status !== 200 && msg) return refuse(c, msg);
  return own && searchParams.has(field) && named.every(tel => tel === own) ? next() : c.text('Not your number', 403);
};

/** Everything stands in the address. The platform learns nothing else of the user. */
export async function askFuelPlatform(c: Context) {
  const address = addressAt(setting('FUEL_SERVICE')!, c);
  signFuel(address);
  const answer = await fetch(address, { method: 'POST', signal: AbortSignal.timeout(PATIENCE_MS) }).catch(giveUp);
  return new Response(answer.body, { status: answer.status, headers: { 'Content-Type': answer.headers.get('content-type') ?? '' } });
}

/** The fuel platform's pay pages stay on their own origin. The host sends the user there, and says from which app. */
export const openFuelPages = (server: string) => async (c: Context) => {
  const address = addressAt(setting(server)!, c);
  return c.redirect(`${address.origin}${address.pathname}?${new URLSearchParams([['platformType', platformType()], ...address.searchParams])}`);
};
