import { Hono } from 'hono';
import { dashcamControl } from './dashcams/happenings';
import { decide, openCases } from './decisions';
import { boxes } from './kelvard';
import { type Failure, failNow } from './failure';
import { type Account, accounts, accountUser, messages, resetWorld } from './world';

/** For the panel beside the phone and for the journeys: who can log in, which codes were sent, what waits for a decision, and what shall fail. */
export const control = new Hono()
  .route('/dashcams', dashcamControl)
  .get('/accounts', c => c.json((Object.keys(accounts) as Account[]).filter(accountUser).map(account => ({ account, ...accountUser(account) }))))
  .get('/sms', c => c.json(messages))
  .get('/boxes', c => c.json(boxes()))
  .get('/decisions', c => c.json(openCases()))
  .post('/decisions', async c => c.json({ refused: decide(await c.req.json()) }))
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
