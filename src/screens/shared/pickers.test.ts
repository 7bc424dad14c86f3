import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { listenTo } from '@/engine/events';
import type { PageName } from '@/engine/windows';
import { windows } from '@/engine/windows';
import { startApp } from '../../../tests/phone';

test.each<[PageName, string, string[], object]>([
  ['chooseCity0', 'cityname0', ['四川省', '成都市', '武侯区'], { key1: '四川省/成都市/武侯区/请选择', key2: '5101', pvl: '四川省', cvl: '成都市', avl: '武侯区', svl: '请选择' }],
  ['chooseCity01', 'citylist01', ['四川省', '成都市'], { key1: '四川省/成都市', pvl: '四川省', cvl: '成都市', avl: '', svl: '' }],
  ['chooseCity02', 'citylist02', [], { key1: '北京市/请选择/请选择', pvl: '北京市', cvl: '请选择', avl: '请选择', svl: '' }],
])('%s answers with what has been chosen, level by level', async (page, event, choices, answer) => {
  const user = startApp(page);
  const heard = vi.fn();
  const stop = listenTo(event, heard);
  await screen.findByText('四川省');
  for (const name of choices) await user.click(await screen.findByText(name));
  await user.click(screen.getByText('确定'));
  expect(heard).toHaveBeenCalledExactlyOnceWith(answer);
  expect(windows[0]!.frames).toEqual([]);
  stop();
});

test('another province empties the levels below it', async () => {
  const user = startApp('chooseCity');
  const heard = vi.fn();
  const stop = listenTo('cityname', heard);
  for (const name of ['四川省', '成都市', '武侯区', '浙江省']) await user.click(await screen.findByText(name));
  await screen.findByText('杭州市');
  await user.click(screen.getByText('确定'));
  expect(heard).toHaveBeenCalledWith(expect.objectContaining({ key1: '浙江省/请选择/请选择/请选择', key2: '0' }));
  stop();
});
