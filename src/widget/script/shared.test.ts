import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { isWaitingForUser } from '@/engine/wait-for-user';
import { type PageName, windows } from '@/engine/windows';
import { joinWindowNames, tap, waitForRequests } from '../../../tests/actions';
import { startApp } from '../../../tests/start-app';
import { openWebByName } from './open-web-by-name';
import { loadRepairShopsWithDistance } from './repair-shops';
import { toAbsoluteUrl } from './server-paths';
import { openUncachedWeb } from './win';

test('toAbsoluteUrl turns every link into an absolute URL', () => {
  const { origin } = location;
  expect(
    ['/picture/pic/海报.png', 'shop.example/goods?p=1', 'http://shop.example/a', `${location.host}/web/a`].map(
      toAbsoluteUrl,
    ),
  ).toEqual([
    `${origin}/picture/pic/%E6%B5%B7%E6%8A%A5.png`,
    'https://shop.example/goods?p=1',
    'http://shop.example/a',
    `${origin}/web/a`,
  ]);
});

test('a company page opens by its name, and an unknown name shows the error of the server', async () => {
  startApp('offline');
  void openWebByName('gaozhishu');
  await vi.waitFor(() =>
    expect(windows.at(-1)).toMatchObject({
      name: 'web',
      param: { title: '投保告知书', url: expect.stringMatching(/gaozhishu\.html\?time=\d+$/) as string },
    }),
  );
  // A URL with parameters keeps them.
  openUncachedWeb('', 'shop.example/goods?id=5');
  expect(windows.at(-1)).toMatchObject({ param: { url: expect.stringMatching(/\?id=5&time=\d+$/) as string } });
  void openWebByName('nothing');
  await screen.findByText('没有找到相关说明');
});

test.each([
  ['2718.40', 'false'],
  ['2718.41', 'true'],
])('with 2718.40 in the wallet, whether it is off for an order of %s yuan: %s', async (payment, isOff) => {
  startApp('car-oil-pay', { data: { payment } });
  const balance = await screen.findByText(/余额 ¥2718\.40/);
  expect(balance.closest('[role=radio]')!.getAttribute('aria-disabled')).toBe(isOff);
});

test('after leaving a page whose password box was about to open, buttons still show that they are busy', async () => {
  const user = startApp('pay-desk' as PageName, { title: '收银台', data: {} });
  await tap(user, '钱包');
  screen.getByRole('button', { name: '支付' }).click();
  pressBack();
  expect(joinWindowNames()).toBe('root');
  await waitForRequests();
  expect(isWaitingForUser.value).toBe(false);
});

test('loadRepairShopsWithDistance returns the shops of all districts as one list', async () => {
  startApp('offline');
  const shops = await loadRepairShopsWithDistance({ lng: 104.0668, lat: 30.5728 });
  expect(new Set(shops!.map(({ area }) => area)).size).toBeGreaterThan(1);
  expect(shops!.find(({ business }) => business === '老陈汽修')).toMatchObject({
    city: '成都市',
    area: '青羊区',
    project: '维修,保养',
  });
});

test('each server path is declared only once: TypeScript would take a second one as an overload', () => {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter(file => file.endsWith('.ts'));
  const paths = files.flatMap(file =>
    readFileSync(join('src', file), 'utf8')
      .split(/^ {2}interface /m)
      .slice(1)
      .flatMap(service =>
        [...service.matchAll(/^ {4}'([^']+)'\(/gm)].map(([, path]) => `${/^\w+/.exec(service)![0]} ${path}`),
      ),
  );
  expect(paths.length).toBeGreaterThan(50);
  expect(paths.filter((path, i) => paths.indexOf(path) !== i)).toEqual([]);
});
