import type { Hono, MiddlewareHandler } from 'hono';
import { bodyLimit } from 'hono/body-limit';

const MEGABYTE = 1024 * 1024;
/** What the app uploads, and how large it may be. A drawing can hold a script, so it is no picture here. */
const kinds = [
  { type: /^image\/(?!svg)/, most: 30 * MEGABYTE },
  { type: /^video\//, most: 300 * MEGABYTE },
].map(({ type, most }) => ({ type, limit: bodyLimit({ maxSize: most, onError: c => c.text('Too large', 413) }) }));

const REMEMBERED_MS = 10 * 60_000;

/** The host holds the keys of the storage, so it takes pictures and videos of logged-in users only. */
export function onlyUploads(app: Hono): MiddlewareHandler[] {
  /** Logins that the user service knows, and until when it isn't asked again. */
  const known = new Map<string, number>();

  /** The service tells only a user what is in the wallet. */
  async function isLoggedIn(token = '', userGuid = '') {
    const now = Date.now(), login = `${token} ${userGuid}`;
    for (const [old, until] of known) if (until < now) known.delete(old);
    if (!token) return false;
    if (known.has(login)) return true;
    const answer = await app.request('/user/razo51/Money/walletMoney', { method: 'POST', headers: { 'user-token': token }, body: new URLSearchParams({ userGuid, money: '0' }) });
    const reply = await answer.json().catch(() => undefined) as { status?: number } | undefined;
    if (reply?.status !== 200) return false;
    known.set(login, now + REMEMBERED_MS);
    return true;
  }

  return [
    async (c, next) => await isLoggedIn(c.req.header('user-token'), c.req.header('user-guid')) ? next() : c.text('Not logged in', 401),
    async (c, next) => kinds.find(({ type }) => type.test(c.req.header('content-type') ?? ''))?.limit(c, next) ?? c.text('Neither picture nor video', 415),
  ];
}
