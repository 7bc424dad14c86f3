import type { Context, Hono } from 'hono';

const REMEMBERED_MS = 10 * 60_000;

/** What the user service knows of whoever asks. The headers of the request say who that is. */
export function userService(app: Hono) {
  /** Logins that it knows, and until when it isn't asked again. */
  const known = new Map<string, number>();

  async function ask(c: Context, path: string, fields: Record<string, string> = {}) {
    const token = c.req.header('user-token'), userGuid = c.req.header('user-guid') ?? '';
    if (!token) return undefined;
    const answer = await app.request(`/user/razo51/${path}`, { method: 'POST', headers: { 'user-token': token }, body: new URLSearchParams({ userGuid, ...fields }) });
    const reply = await answer.json().catch(() => undefined) as { status?: number; tel?: string } | undefined;
    return reply?.status === 200 ? reply : undefined;
  }

  return {
    /** The service tells only a user what is in the wallet. */
    async isLoggedIn(c: Context) {
      const now = Date.now(), login = `${c.req.header('user-token')} ${c.req.header('user-guid')}`;
      for (const [old, until] of known) if (until < now) known.delete(old);
      if (known.has(login)) return true;
      if (!await ask(c, 'Money/walletMoney', { money: '0' })) return false;
      known.set(login, now + REMEMBERED_MS);
      return true;
    },
    /** The user may have changed it a moment ago. */
    telOf: async (c: Context) => (await ask(c, 'My/mySet'))?.tel,
  };
}
export type Users = ReturnType<typeof userService>;

/** Stands before what the host does with the company's keys. */
export const onlyUsers = (users: Users) => async (c: Context, next: () => Promise<void>) => await users.isLoggedIn(c) ? next() : c.text('Not logged in', 401);
