import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { subscribeTo } from '@/engine/events';
import { phone } from '@/engine/phone';
import type { PageName } from '@/engine/windows';
import { windows } from '@/engine/windows';
import { expectToast } from '../../../tests/actions';
import { editResponses } from '../../../tests/requests';
import { startApp } from '../../../tests/start-app';

test.each<[PageName, string, string[], object]>([
  [
    'chooseCity0',
    'cityname0',
    ['四川省', '成都市', '武侯区', '浆洗街街道'],
    {
      key1: '四川省/成都市/武侯区/浆洗街街道',
      key2: '5101',
      pvl: '四川省',
      cvl: '成都市',
      avl: '武侯区',
      svl: '浆洗街街道',
    },
  ],
  [
    'chooseCity01',
    'citylist01',
    ['四川省', '成都市'],
    { key1: '四川省/成都市', pvl: '四川省', cvl: '成都市', avl: '', svl: '' },
  ],
])('%s returns the region that the user chose level by level', async (page, event, choices, expected) => {
  const user = startApp(page);
  const listener = vi.fn();
  const stop = subscribeTo(event, listener);
  for (const name of choices) await user.click(await screen.findByText(name));
  await user.click(screen.getByText('确定'));
  expect(listener).toHaveBeenCalledExactlyOnceWith(expected);
  expect(windows[0]!.frames).toEqual([]);
  stop();
});

test.each([
  ['四川省', '成都市', '武侯区'],
  // Forms show the name of a municipality in place of 市辖区.
  ['北京市', '北京市', '东城区'],
])('the region picker begins at the region chosen so far: %s %s %s', async (...names) => {
  const user = startApp('chooseCity02', { param: { names } });
  const listener = vi.fn();
  const stop = subscribeTo('citylist02', listener);
  await vi.waitFor(() =>
    expect(document.querySelectorAll('.van-picker-column__item--selected')[2]?.textContent).toBe(names[2]),
  );
  await user.click(screen.getByText('确定'));
  expect(listener).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ pvl: names[0], avl: names[2] }));
  stop();
});

test('a region needs all its levels, and another province clears the levels below it', async () => {
  const user = startApp('chooseCity02');
  const listener = vi.fn();
  const stop = subscribeTo('citylist02', listener);
  await screen.findByText('四川省');
  for (const [choices, missing] of [
    [[], '请选择城市'],
    [['四川省', '成都市'], '请选择区县'],
    [['武侯区', '浙江省'], '请选择城市'],
  ] as const) {
    for (const name of choices) await user.click(await screen.findByText(name));
    await user.click(screen.getByText('确定'));
    await expectToast(missing);
  }
  expect(listener).not.toHaveBeenCalled();
  for (const name of ['杭州市', '西湖区', '确定']) await user.click(await screen.findByText(name));
  expect(listener).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ key1: '浙江省/杭州市/西湖区' }));
  stop();
});

test('regions that failed to load are requested again', async () => {
  const user = startApp('chooseCity01');
  await screen.findByText('四川省');
  phone.online = false;
  await user.click(screen.getByText('四川省'));
  await user.click(screen.getByText('确定'));
  await expectToast('网络故障,请稍后再试。');
  phone.online = true;
  await user.click(screen.getByText('确定'));
  await screen.findByText('成都市');
});

test.each(['public/pb-choose', 'public/vtl-pb-choose'] as const)(
  '%s shows that there are no vehicles, even if the server sends no message',
  async page => {
    editResponses('Car/carList', answer => Object.assign(answer, { list: [], msg: undefined }));
    startApp(page);
    await screen.findByText('暂时还没有数据');
  },
);
