import { Hono } from 'hono';
import { dashcamControl } from './dashcams/happenings';
import { decide, openCases } from './decisions';
import { PILE_CODE } from './charging';
import { boxes } from './kelvard';
import { type Failure, failNow, failureNow } from './failure';
import { vehiclesOf } from './vehicles';
import { type Account, accounts, accountUser, messages, resetWorld } from './world';

/** Whoever pays a violation of the owner's car has to know it. */
const idCardOf = (user: string) => vehiclesOf(user).find(car => car.owner_idcard)?.owner_idcard;
/** What stands on things that a phone scans, and what else is printed there. */
const codes = () => [
  { title: '充电桩', text: PILE_CODE },
  ...boxes().map(({ number, code }) => ({ title: 'Kelvard包装盒', text: number, more: `安全码 ${code}` })),
];

/** For the panel beside the phone and for the journeys: who can log in, which codes were sent, what waits for a decision, and what shall fail. */
export const control = new Hono()
  .route('/dashcams', dashcamControl)
  .get('/accounts', c => c.json((Object.keys(accounts) as Account[]).filter(accountUser).map(account => ({ account, ...accountUser(account), idCard: idCardOf(accounts[account]) }))))
  .get('/sms', c => c.json(messages))
  .get('/codes', c => c.json(codes()))
  .get('/decisions', c => c.json(openCases()))
  .post('/decisions', async c => c.json({ refused: decide(await c.req.json()) }))
  .get('/failure', c => c.json(failureNow() ?? {}))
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
