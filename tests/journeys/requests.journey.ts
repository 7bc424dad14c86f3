/*
 * Checks that a lost answer or a broken connection never leads to a second SMS, by counting the
 * codes through the control API. The second test puts a TCP proxy between the phone and the host,
 * which forwards the request but cuts the connection instead of passing on the answer.
 */
import { type AddressInfo, connect, createServer } from 'node:net';
import type { Page } from 'playwright-core';
import { expect, inject, test } from 'vitest';
import { loseResponses, openApp, callControlApi } from './browser';

async function askForCode(page: Page) {
  await page.getByRole('button', { name: '我的', exact: true }).tap();
  await page.getByPlaceholder('手机号').fill('13900000077');
  await page.getByText('获取验证码').tap();
}
const countSmsCodes = async () => (await callControlApi<object[]>('sms')).length;

test('one tap sends one SMS, even if the response is lost', async () => {
  const page = await openApp();
  await loseResponses(page, 'My/sendMsg');
  await askForCode(page);
  await page.getByText('网络故障,请稍后再试。').waitFor();
  expect(await countSmsCodes()).toBe(1);
});

test('a request that is repeated after a broken connection sends no second SMS', async () => {
  let breaks = 0;
  const unreliableProxy = createServer(phone => {
    const host = connect(Number(new URL(inject('address')).port), 'localhost');
    let isBroken = false;
    phone.on('data', sent => {
      host.write(sent);
      // The request has already gone to the host at this point, so a break hits only its answer.
      // After two breaks everything passes through.
      if (breaks === 2 || !sent.includes('My/sendMsg')) return;
      isBroken = true;
      breaks++;
    });
    host.on('data', response => {
      if (isBroken) phone.destroy();
      else phone.write(response);
    });
    // Either side's end closes the other. The empty handlers are needed because Node throws on an
    // `error` event that nobody listens to.
    phone.on('close', () => host.end()).on('error', () => {});
    host.on('close', () => phone.destroy()).on('error', () => {});
  });
  await new Promise<void>(ready => {
    unreliableProxy.listen(0, ready);
  });
  const page = await openApp({ url: `http://localhost:${(unreliableProxy.address() as AddressInfo).port}` });
  await askForCode(page);
  await page.getByText('验证码已发送').waitFor();
  // Two attempts were cut off and a later one was answered, yet only one SMS exists.
  expect([breaks, await countSmsCodes()]).toEqual([2, 1]);
  unreliableProxy.close();
});
