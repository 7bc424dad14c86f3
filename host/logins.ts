import type { Context, Hono } from 'hono';
import { callerOf } from './callers';

const REMEMBERED_MS = 10 * 60_000;

/** What the user service knows of whoever asks. The headers of the request say who that is. */
export function userService(app: Hono) {
  /** Logins that it knows, and until when it isn't asked again. */
  const known = new Map<string, number>();

  async function ask(c: Context, path: string, fields: Record<string, string> = {}) {
    const token = c.req.header('user-token'), userGuid = c.req.header('user-guid') ?? '';
    if (!token) return undefined;
    const answer = await app.request(`/user/razo51/${path}`, { method: 'POST', headers: { 'user-token': token, 'x-forwarded-for': callerOf(c) }, body: new URLSearchParams({ userGuid, ...fields }) });
    const reply = await answer.json().catch(() => undefined) as { status?: number | string; msg?: string; tel?: number | string } | undefined;
    // Servers write numbers as texts, and numbers of telephones as numbers.
    return reply && { ...reply, status: Number(reply.status), tel: reply.tel && String(reply.tel) };
  }

  return {
    /** Why it doesn't know this login; nothing when it does. The service tells only a user what is in the wallet. */
    async refusal(c: Context) {
      const now = Date.now(), login = `${c.req.header('user-token')} ${c.req.header('user-guid')}`;
      for (const [old, until] of known) if (until < now) known.delete(old);
      if (known.has(login)) return undefined;
      const reply = await ask(c, 'Money/walletMoney', { money: '0' });
      if (reply?.status !== 200) return reply?.msg ?? '';
      known.set(login, now + REMEMBERED_MS);
      return undefined;
    },
    /** The user may have changed it a moment ago. */
    telOf: (c: Context) => ask(c, 'My/mySet'),
  };
}
export type Users = ReturnType<typeof userService>;

/** The app tells its user why. */
export const refuse = (c: Context, msg: string) => c.json({ code: 401, msg }, 401);

/** Stands before what the host does with the company's keys. */
export const onlyUsers = (users: Users) => async (c: Context, next: () => Promise<void>) => {
  const msg = await users.refusal(c);
  return msg === undefined ? next() : refuse(c, msg);
};
