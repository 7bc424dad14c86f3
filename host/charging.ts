import type { Context, MiddlewareHandler } from 'hono';
import { getCookie, setCookie } from 'hono/cookie';
import { proxy } from 'hono/proxy';
import { giveUp } from './forward';
import { report } from './log';
import { setting } from './settings';
import { NO_PAGE, wantsPage } from './web-pages';

/**
 * The charging partner reads from the User-Agent who opens its pages, and a browser can't change that. So the host carries them, and all that
 * they ask for, under an address of their own: there they keep what they need, and nothing of the app is within their reach.
 */
const partner = () => new URL(setting('CHARGING_PARTNER')!);
const own = () => setting('CHARGING_ADDRESS') ? new URL(setting('CHARGING_ADDRESS')!) : undefined;
export const isForPartner = (host: string | undefined) => host !== undefined && host === own()?.host;

/** What the partner has named a visit. It comes at the end of the first address, and a cookie keeps it for all that follows. */
const VISIT = 'mirelo-visit';

export async function openChargingPage(c: Context) {
  const { url = '', seq = '' } = c.req.query();
  const page = new URL(url, partner());
  if (page.origin !== partner().origin) return c.text('这个页面不属于充电服务商。', 404);
  const { origin } = own() ?? giveUp();
  page.search += `${page.search ? '&' : '?'}${VISIT}=${encodeURIComponent(seq)}`;
  return c.redirect(origin + page.pathname + page.search + page.hash);
}

/** Where the partner's answers name the partner itself, a browser has to read the address that it knows. */
function answerFrom({ status, body, headers }: Response) {
  const back = new Headers(headers);
  const next = back.get('location');
  if (next?.startsWith(`${partner().origin}/`)) back.set('location', own()!.origin + next.slice(partner().origin.length));
  back.delete('set-cookie');
  for (const cookie of headers.getSetCookie()) back.append('set-cookie', cookie.replace(/;\s*domain=[^;]*/i, ''));
  // The app shows the page in a frame.
  back.delete('x-frame-options');
  const policy = back.get('content-security-policy');
  if (policy) back.set('content-security-policy', policy.replace(/frame-ancestors[^;,]*/gi, ''));
  return new Response(body, { status, headers: back });
}

export const carryPartner: MiddlewareHandler = async (c, next) => {
  if (!isForPartner(c.req.header('host'))) return next();
  const { pathname, search } = new URL(c.req.url);
  const seq = c.req.query(VISIT);
  if (seq !== undefined) {
    setCookie(c, VISIT, seq, { httpOnly: true, sameSite: 'Lax', secure: own()!.protocol === 'https:' });
    return c.redirect(own()!.origin + pathname + search.replace(new RegExp(`[?&]${VISIT}=[^&]*$`), ''));
  }
  const headers = new Headers(c.req.raw.headers);
  for (const name of ['host', 'x-forwarded-host']) headers.delete(name);
  for (const name of ['origin', 'referer']) if (headers.has(name)) headers.set(name, headers.get(name)!.replace(own()!.origin, partner().origin));
  if (wantsPage(c) && !headers.has('content-type')) headers.set('content-type', 'application/json;charset=utf-8');
  headers.set('user-agent', `${c.req.header('user-agent')} ${getCookie(c, VISIT) ?? ''}`.trim());
  try {
    const answer = await proxy(partner().origin + pathname + search, { raw: new Request(c.req.raw, { headers }), redirect: 'manual' });
    if (answer.status >= 500) report('CHARGING_PARTNER', `${answer.status} for ${pathname}`);
    return answerFrom(answer);
  } catch (error) {
    report('CHARGING_PARTNER', error);
    return wantsPage(c) ? c.html(NO_PAGE, 504) : c.text('', 504);
  }
};
