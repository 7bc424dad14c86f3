import { Hono } from 'hono';
import { expect, test, vi } from 'vitest';
import { AGAIN_AFTER, REQUEST_ID } from '../src/engine/host-headers';
import { failNow } from '../standin/failure';
import { messages } from '../standin/world';
import { app } from './app';
import { once } from './once';

const askForCode = (id: string) => app.request('/user/razo51/My/sendMsg', { method: 'POST', body: new URLSearchParams({ tel: '13900000077' }), headers: { [REQUEST_ID]: id } });

test('a request that the browser repeats is carried on once, and answered like the first', async () => {
  const [first, second] = await Promise.all([askForCode('one'), askForCode('one')]);
  expect(await first.json()).toMatchObject({ status: 200, code: messages[0]!.code });
  expect(await second.json()).toMatchObject({ status: 200, code: messages[0]!.code });
  expect(messages).toHaveLength(1);

  failNow({ kind: 'lost' });
  const lost = await askForCode('two');
  failNow();
  await expect(lost.text()).rejects.toThrow();
  expect(await (await askForCode('two')).json()).toMatchObject({ status: 200, code: messages[0]!.code });
  expect(messages).toHaveLength(2);
});

test('what this host may have forgotten is not done again, but a request that never came is', async () => {
  const served = vi.fn(async () => Response.json({}));
  const host = new Hono().use(once).onError((_, c) => c.text('', 504)).post('/', served);
  const again = async (ms: number) => (await host.request('/', { method: 'POST', headers: { [REQUEST_ID]: `again-${ms}`, [AGAIN_AFTER]: String(ms) } })).status;
  await new Promise(resolve => setTimeout(resolve, 10));
  expect([await again(3_600_000), served.mock.calls.length]).toEqual([504, 0]);
  expect([await again(1), served.mock.calls.length]).toEqual([200, 1]);
});

test('an answer is still there after a busy minute of others, until newer ones need its room', async () => {
  let asked = 0;
  const host = new Hono().use(once).onError((_, c) => c.text('', 504)).post('/:length', c => c.text(`${++asked}`.padEnd(Number(c.req.param('length')))));
  const ask = async (id: string, length = 1) => (await host.request(`/${length}`, { method: 'POST', headers: { [REQUEST_ID]: id, [AGAIN_AFTER]: '1' } })).text();
  await ask('paid');
  for (let i = 0; i < 6000; i++) await ask(`short-${i}`);
  expect(await ask('paid')).toBe('1');
  for (let i = 0; i < 13_000; i++) await ask(`long-${i}`, 16_000);
  expect(await ask('paid')).not.toBe('1');
});

test('a refusal has changed nothing, so the same request is carried on anew', async () => {
  const served = vi.spyOn(Response, 'json');
  const tryToPay = async () => (await app.request('/user/razo51/My/checkpaypwd', { method: 'POST', headers: { [REQUEST_ID]: 'pay' } })).json();
  expect([await tryToPay(), await tryToPay()]).toMatchObject([{ status: 201 }, { status: 201 }]);
  expect(served).toHaveBeenCalledTimes(2);
});

test.each([[100, 1], [100_000, 2]])('an answer of %i bytes is asked for %i times when the browser asks twice', async (length, times) => {
  let asked = 0;
  const host = new Hono().use(once).post('/', c => {
    asked++;
    return c.text('x'.repeat(length));
  });
  const ask = async () => (await (await host.request('/', { method: 'POST', headers: { [REQUEST_ID]: `list-${length}` } })).text()).length;
  expect([await ask(), await ask(), asked]).toEqual([length, length, times]);
});
