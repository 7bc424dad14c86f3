import { Hono } from 'hono';
import { expect, test } from 'vitest';
import { REQUEST_ID, SILENT } from '../src/engine/host-headers';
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
  const repeated = await askForCode('two');
  expect([lost, repeated].map(({ status, headers }) => [status, headers.has(SILENT)])).toEqual([[504, true], [504, true]]);
  expect(messages).toHaveLength(2);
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
