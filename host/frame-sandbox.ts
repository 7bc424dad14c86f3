import type { Context, MiddlewareHandler } from 'hono';
import { NO_RESPONSE_HEADER } from '../src/engine/host-headers';

/**
 * Script and style for web pages in iframes, which the app can't look into: they report their URL, back navigation and
 * the Escape key. With a mouse, scrollbars are hidden.
 */
const FRAME_ADDITIONS = new TextEncoder()
  .encode(`<script>parent.postMessage({ webPage: location.href, isBack: performance.getEntriesByType('navigation')[0]?.type === 'back_forward' }, location.origin)
addEventListener('keydown', ({ key, isComposing, keyCode }) => { if (key === 'Escape' && !isComposing && keyCode !== 229) parent.postMessage({ key }, location.origin) })</script>
<style>@media not all and (pointer: coarse) { * { scrollbar-width: none } ::-webkit-scrollbar { display: none } }</style>`);

/** Error page for an iframe whose server doesn't respond. Without it the iframe would stay white. */
export const ERROR_PAGE = `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>页面打开失败</title>
<body style="margin: 0; padding: 30vh 20px 0; text-align: center; font: 16px sans-serif; color: #8a93a5"><p>页面打开失败，请重试</p>
<button onclick="location.reload()" style="padding: 8px 28px; border: 0; border-radius: 99px; background: #0b66ea; color: #fff; font: inherit">重试</button></body></html>`;

/** Whether an iframe requests a page. The response's type doesn't tell: some servers call every response HTML. */
export const expectsHtml = (c: Context) => Boolean(c.req.header('accept')?.includes('text/html'));

/**
 * Middleware: sandboxes HTML and SVG of other servers, which could otherwise read the user's token. Pages in iframes
 * also get `FRAME_ADDITIONS`, or `ERROR_PAGE` if their server doesn't respond.
 */
export const sandboxForeignPages: MiddlewareHandler = async (c, next) => {
  await next();
  if (c.res.headers.has(NO_RESPONSE_HEADER) && expectsHtml(c)) {
    c.res = undefined;
    c.res = c.html(ERROR_PAGE, 504);
  }
  const type = c.res.headers.get('content-type')?.toLowerCase() ?? '';
  // Browsers may show untyped responses as HTML.
  if (!/html|xml|^$/.test(type)) return;
  c.header('Content-Security-Policy', 'sandbox allow-scripts allow-forms allow-modals allow-popups allow-downloads');
  if (!type.includes('html') || !c.res.body || !expectsHtml(c)) return;
  c.header('Content-Length', undefined);
  c.res = new Response(
    c.res.body.pipeThrough(new TransformStream({ flush: controller => controller.enqueue(FRAME_ADDITIONS) })),
    c.res,
  );
};
