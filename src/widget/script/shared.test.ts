import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { createApp, effectScope, ref } from 'vue';
import { placeKey } from '@/engine/page';
import { windows } from '@/engine/windows';
import { startApp } from '../../../tests/phone';
import { fullAddress } from './addresses';
import { openCompanyPage } from './company-page';
import type { PayWay } from './pay';
import { repairShops } from './repair-shops';
import { useWallet } from './wallet';
import { openFreshWeb, openInWin } from './win';

test('what leaves the app has a whole address', () => {
  const { origin } = location;
  expect(['/picture/pic/海报.png', 'shop.example/goods?p=1', 'http://shop.example/a', `${location.host}/web/a`].map(fullAddress)).toEqual(
    [`${origin}/picture/pic/%E6%B5%B7%E6%8A%A5.png`, 'https://shop.example/goods?p=1', 'http://shop.example/a', `${origin}/web/a`]);
});

test('a page of the company opens by its name, and an unknown one gives the reason', async () => {
  startApp('offline');
  void openCompanyPage('gaozhishu');
  await vi.waitFor(() => expect(windows.at(-1)).toMatchObject({ name: 'web', param: { title: '投保告知书', url: expect.stringMatching(/gaozhishu\.html\?time=\d+$/) as string } }));
  // One that has parameters already keeps them as they are.
  openFreshWeb('', 'shop.example/goods?id=5');
  expect(windows.at(-1)).toMatchObject({ param: { url: expect.stringMatching(/\?id=5&time=\d+$/) as string } });
  void openCompanyPage('nothing');
  await screen.findByText('没有找到相关说明');
});

test('a window that is kept comes to the top as it was', () => {
  startApp('offline');
  openInWin({ name: 'first', page: 'goimg', data: '1' });
  openInWin({ name: 'second', page: 'goimg', data: '2' });
  openInWin({ name: 'first', page: 'goimg', data: '3', keep: true });
  expect(windows.slice(-2).map(({ name, param }) => [name, (param as { data: string }).data])).toEqual([['second', '2'], ['first', '1']]);
});

test.each([['2718.40', 'BAGEPAY'], ['2718.41', 'ALIPAY']] as const)('a wallet of 2718.40 that is to pay %s leaves %s chosen', async (amount, way) => {
  startApp('offline');
  const pay = ref<PayWay>('BAGEPAY');
  const page = createApp({}).provide(placeKey, { win: windows[0]!, scroller: ref(null) });
  const { wallet, checkWallet } = effectScope().run(() => page.runWithContext(() => useWallet(pay)))!;
  void checkWallet(1_000_000);
  await checkWallet(amount);
  expect([wallet.value, pay.value]).toEqual([{ balance: '2718.40', walletIsShort: way === 'ALIPAY' }, way]);
});

test('the shops come as one list, however many regions they are in', async () => {
  startApp('offline');
  const shops = await repairShops({ lng: 104.0668, lat: 30.5728 });
  expect(new Set(shops!.map(({ area }) => area)).size).toBeGreaterThan(1);
  expect(shops!.find(({ business }) => business === '老陈汽修')).toMatchObject({ city: '成都市', area: '青羊区', project: '维修,保养' });
});

test('no path is declared twice: the compiler would take the second for another form of the first', () => {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter(file => file.endsWith('requests.ts'));
  const paths = files.flatMap(file => readFileSync(join('src', file), 'utf8').split(/^ {2}interface /m).slice(1)
    .flatMap(service => [...service.matchAll(/^ {4}'([^']+)'\(/gm)].map(([, path]) => `${/^\w+/.exec(service)![0]} ${path}`)));
  expect(paths.length).toBeGreaterThan(50);
  expect(paths.filter((path, i) => paths.indexOf(path) !== i)).toEqual([]);
});
