import { expect, test } from 'vitest';
import { REQUEST_ID, SILENT } from '../src/engine/host-headers';
import { failNow } from '../standin/failure';
import { messages } from '../standin/world';
import { app } from './app';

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
