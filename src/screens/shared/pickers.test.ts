import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { listenTo } from '@/engine/events';
import { phone } from '@/engine/phone';
import type { PageName } from '@/engine/windows';
import { windows } from '@/engine/windows';
import { says } from '../../../tests/hand';
import { changeAnswers, startApp } from '../../../tests/phone';

test.each<[PageName, string, string[], object]>([
  ['chooseCity0', 'cityname0', ['四川省', '成都市', '武侯区', '浆洗街街道'], { key1: '四川省/成都市/武侯区/浆洗街街道', key2: '5101', pvl: '四川省', cvl: '成都市', avl: '武侯区', svl: '浆洗街街道' }],
  ['chooseCity01', 'citylist01', ['四川省', '成都市'], { key1: '四川省/成都市', pvl: '四川省', cvl: '成都市', avl: '', svl: '' }],
])('%s answers with what has been chosen, level by level', async (page, event, choices, answer) => {
  const user = startApp(page);
  const heard = vi.fn();
  const stop = listenTo(event, heard);
  for (const name of choices) await user.click(await screen.findByText(name));
  await user.click(screen.getByText('确定'));
  expect(heard).toHaveBeenCalledExactlyOnceWith(answer);
  expect(windows[0]!.frames).toEqual([]);
  stop();
});

test('a region counts once all its levels are chosen, and another province empties those below it', async () => {
  const user = startApp('chooseCity02');
  const heard = vi.fn();
  const stop = listenTo('citylist02', heard);
  await screen.findByText('四川省');
  for (const [choices, missing] of [[[], '请选择城市'], [['四川省', '成都市'], '请选择区县'], [['武侯区', '浙江省'], '请选择城市']] as const) {
    for (const name of choices) await user.click(await screen.findByText(name));
    await user.click(screen.getByText('确定'));
    await says(missing);
  }
  expect(heard).not.toHaveBeenCalled();
  for (const name of ['杭州市', '西湖区', '确定']) await user.click(await screen.findByText(name));
  expect(heard).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ key1: '浙江省/杭州市/西湖区' }));
  stop();
});

test('regions that did not come are asked for again', async () => {
  const user = startApp('chooseCity01');
  await screen.findByText('四川省');
  phone.online = false;
  await user.click(screen.getByText('四川省'));
  await user.click(screen.getByText('确定'));
  await says('网络故障,请稍后再试。');
  phone.online = true;
  await user.click(screen.getByText('确定'));
  await screen.findByText('成都市');
});

test.each(['public/pb-choose', 'public/vtl-pb-choose'] as const)('%s says that there are no vehicles, also when the server doesn’t', async page => {
  changeAnswers('Car/carList', answer => Object.assign(answer, { list: [], msg: undefined }));
  startApp(page);
  await screen.findByText('暂时还没有数据');
});
