import { Hono } from 'hono';
import { type Failure, failNow } from './failure';
import { type Account, accounts, accountUser, messages, resetWorld } from './world';

/** For the panel beside the phone and for the journeys: who can log in, which codes were sent, and what shall fail. */
export const control = new Hono()
  .get('/accounts', c => c.json(Object.keys(accounts).map(name => ({ account: name, ...accountUser(name as Account) }))))
  .get('/sms', c => c.json(messages))
  .post('/failure', async c => {
    const told = await c.req.json<Partial<Failure>>();
    failNow(told.kind ? told as Failure : undefined);
    return c.json({});
  })
  .post('/reset', c => {
    resetWorld();
    failNow();
    return c.json({});
  });
