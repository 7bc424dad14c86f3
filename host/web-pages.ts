import type { Context, MiddlewareHandler } from 'hono';
import { SILENT } from '../src/engine/host-headers';

/**
 * The app can't look into the pages that it shows in frames, so each one tells where it is, whether the back button has led there, and when Escape is pressed there.
 * At a desk it has no bars at its side, like the app around it.
 */
const ADDED = new TextEncoder().encode(`<script>parent.postMessage({ webPage: location.href, isBack: performance.getEntriesByType('navigation')[0]?.type === 'back_forward' }, location.origin)
addEventListener('keydown', ({ key, isComposing, keyCode }) => { if (key === 'Escape' && !isComposing && keyCode !== 229) parent.postMessage({ key }, location.origin) })</script>
<style>@media not all and (pointer: coarse) { * { scrollbar-width: none } ::-webkit-scrollbar { display: none } }</style>`);

/** In place of a web page whose server gives no answer. A frame would stay white. */
export const NO_PAGE = `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>页面没有打开</title>
<body style="margin: 0; padding: 30vh 20px 0; text-align: center; font: 16px sans-serif; color: #8a93a5"><p>页面没有打开，请再试一次</p>
<button onclick="location.reload()" style="padding: 8px 28px; border: 0; border-radius: 99px; background: #1c87ff; color: #fff; font: inherit">重试</button></body></html>`;

/** Only a frame asks for a page. Some servers call all that they answer one. */
export const wantsPage = (c: Context) => Boolean(c.req.header('accept')?.includes('text/html'));

/** Web pages and drawings of other servers get an origin of their own. On the app's origin they could read the user's token. */
export const ownOrigin: MiddlewareHandler = async (c, next) => {
  await next();
  if (c.res.headers.has(SILENT) && wantsPage(c)) {
    c.res = undefined;
    c.res = c.html(NO_PAGE, 504);
  }
  const type = c.res.headers.get('content-type')?.toLowerCase() ?? '';
  // What has no type a browser may take for a page.
  if (!/html|xml|^$/.test(type)) return;
  c.header('Content-Security-Policy', 'sandbox allow-scripts allow-forms allow-modals allow-popups allow-downloads');
  if (!type.includes('html') || !c.res.body || !wantsPage(c)) return;
  c.header('Content-Length', undefined);
  c.res = new Response(c.res.body.pipeThrough(new TransformStream({ flush: page => page.enqueue(ADDED) })), c.res);
};
