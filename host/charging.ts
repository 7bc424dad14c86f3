import type { Context, MiddlewareHandler } from 'hono';
import { getCookie, setCookie } from 'hono/cookie';
import { proxy } from 'hono/proxy';
import { throwNoResponse } from './forward';
import { ERROR_PAGE, expectsHtml } from './frame-sandbox';
import { logFailure } from './log';
import { setting } from './settings';

/**
 * The charging provider's site. `proxyChargingPages` serves its pages on an origin of their own, so that they can't
 * read the app's data, and adds `seq`, which identifies the user, to the User-Agent. A browser can't do that.
 */
const getProviderUrl = () => new URL(setting('CHARGING_PARTNER')!);
const getProxyUrl = () => (setting('CHARGING_ADDRESS') ? new URL(setting('CHARGING_ADDRESS')!) : undefined);
export const isChargingHost = (host: string | undefined) => host !== undefined && host === getProxyUrl()?.host;

/** Name of the query parameter and of the cookie that hold the provider's id for a visit (`seq`). */
const VISIT_KEY = 'mirelo-visit';

export async function redirectToChargingPage(c: Context) {
  const { url = '', seq = '' } = c.req.query();
  const page = new URL(url, getProviderUrl());
  if (page.origin !== getProviderUrl().origin) return c.text('这个页面不属于充电服务商。', 404);
  const { origin } = getProxyUrl() ?? throwNoResponse();
  page.search += `${page.search ? '&' : '?'}${VISIT_KEY}=${encodeURIComponent(seq)}`;
  return c.redirect(origin + page.pathname + page.search + page.hash);
}

/** Adapts redirects, cookies and frame headers of the provider's response to this host. */
function adaptResponse({ status, body, headers }: Response) {
  const responseHeaders = new Headers(headers);
  const redirectUrl = responseHeaders.get('location');
  if (redirectUrl?.startsWith(`${getProviderUrl().origin}/`))
    responseHeaders.set('location', getProxyUrl()!.origin + redirectUrl.slice(getProviderUrl().origin.length));
  responseHeaders.delete('set-cookie');
  for (const cookie of headers.getSetCookie())
    responseHeaders.append('set-cookie', cookie.replace(/;\s*domain=[^;]*/i, ''));
  // The app shows the page in a frame.
  responseHeaders.delete('x-frame-options');
  const policy = responseHeaders.get('content-security-policy');
  if (policy) responseHeaders.set('content-security-policy', policy.replace(/frame-ancestors[^;,]*/gi, ''));
  return new Response(body, { status, headers: responseHeaders });
}

export const proxyChargingPages: MiddlewareHandler = async (c, next) => {
  if (!isChargingHost(c.req.header('host'))) return next();
  const { pathname, search } = new URL(c.req.url);
  const seq = c.req.query(VISIT_KEY);
  if (seq !== undefined) {
    setCookie(c, VISIT_KEY, seq, { httpOnly: true, sameSite: 'Lax', secure: getProxyUrl()!.protocol === 'https:' });
    return c.redirect(getProxyUrl()!.origin + pathname + search.replace(new RegExp(`[?&]${VISIT_KEY}=[^&]*$`), ''));
  }
  const headers = new Headers(c.req.raw.headers);
  for (const name of ['host', 'x-forwarded-host']) headers.delete(name);
  for (const name of ['origin', 'referer'])
    if (headers.has(name))
      headers.set(name, headers.get(name)!.replace(getProxyUrl()!.origin, getProviderUrl().origin));
  if (expectsHtml(c) && !headers.has('content-type')) headers.set('content-type', 'application/json;charset=utf-8');
  headers.set('user-agent', `${c.req.header('user-agent')} ${getCookie(c, VISIT_KEY) ?? ''}`.trim());
  try {
    const response = await proxy(getProviderUrl().origin + pathname + search, {
      raw: new Request(c.req.raw, { headers }),
      redirect: 'manual',
    });
    if (response.status >= 500) logFailure('CHARGING_PARTNER', `status ${response.status} for ${pathname}`);
    return adaptResponse(response);
  } catch (error) {
    logFailure('CHARGING_PARTNER', error);
    return expectsHtml(c) ? c.html(ERROR_PAGE, 504) : c.text('', 504);
  }
};
