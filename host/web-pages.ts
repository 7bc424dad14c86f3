import type { MiddlewareHandler } from 'hono';

/** The app can't look into the pages that it shows in frames, so each one tells where it is, whether the back button has led there, and when Escape is pressed there. */
const TELLS = new TextEncoder().encode(`<script>parent.postMessage({ webPage: location.href, isBack: performance.getEntriesByType('navigation')[0]?.type === 'back_forward' }, location.origin)
addEventListener('keydown', ({ key }) => { if (key === 'Escape') parent.postMessage({ key }, location.origin) })</script>`);

/** Web pages and drawings of other servers get an origin of their own. On the app's origin they could read the user's token. */
export const ownOrigin: MiddlewareHandler = async (c, next) => {
  await next();
  const type = c.res.headers.get('content-type')?.toLowerCase() ?? '';
  if (!/html|xml/.test(type)) return;
  c.header('Content-Security-Policy', 'sandbox allow-scripts allow-forms allow-modals allow-popups allow-downloads');
  if (!type.includes('html') || !c.res.body) return;
  c.header('Content-Length', undefined);
  c.res = new Response(c.res.body.pipeThrough(new TransformStream({ flush: page => page.enqueue(TELLS) })), c.res);
};
