import { fireEvent, screen } from '@testing-library/vue';
import * as leaflet from 'leaflet';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { phone } from '@/engine/phone';
import { windows } from '@/engine/windows';
import { getExample } from '@/screens/examples';
import type { RepairShopRecord } from '@/widget/requests';
import { refreshAllPages } from '@/widget/script/auto-refresh';
import { setServerFailure } from '../../../../standin/failure';
import { shopApplications } from '../../../../standin/shop-applications';
import {
  joinWindowNames,
  expectToast,
  tap,
  getTopWindowQueries,
  waitForText,
  waitForRequests,
} from '../../../../tests/actions';
import { editResponses, holdRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

/** After this time the list has told the map what was chosen. */
const LIST_CLOSING_MS = 100;
const getMarkerTitles = () => [...document.querySelectorAll<HTMLElement>('.map-marker')].map(({ title }) => title);

test.each([true, false])(
  'the shop map keeps the filter of the shop list until it closes (with a position: %s)',
  async located => {
    phone.permissions.location = located;
    const user = startApp('wb-details');
    await vi.waitFor(() => expect(getMarkerTitles()).toHaveLength(11));
    await tap(user, '门店列表');
    await user.click(await screen.findByLabelText('选择省份'));
    await tap(user, '重庆市');
    await user.click(await screen.findByLabelText('选择城市'));
    await tap(user, '全部');
    await vi.waitFor(() => expect(getTopWindowQueries().queryByText('京安养护')).toBeNull());
    expect(getTopWindowQueries().queryAllByText(/^距市中心[\d.]+km$/)).toHaveLength(located ? 0 : 2);
    pressBack();
    await vi.waitFor(() => expect(getMarkerTitles()).toEqual(['山城汽修', '米洛养车·解放碑店']));
    // Thousands of shops would fill the phone's store, and a new start would show them again.
    expect(JSON.stringify(localStorage)).not.toContain('山城汽修');
    // Neither a look at the list nor half a choice changes anything.
    const showPlace = vi.spyOn(leaflet.Map.prototype, 'setView');
    for (const chosen of ['四川省', '重庆市']) {
      await tap(user, '门店列表');
      await waitForText('重庆市');
      if (chosen === '四川省') {
        await user.click(await screen.findByLabelText('选择省份'));
        await tap(user, chosen);
        await waitForText('请继续选择城市');
      }
      pressBack();
      await new Promise(resolve => setTimeout(resolve, LIST_CLOSING_MS));
    }
    expect([getMarkerTitles(), showPlace.mock.calls]).toEqual([['山城汽修', '米洛养车·解放碑店'], []]);
    await user.click(screen.getByTitle('山城汽修'));
    await vi.waitFor(() =>
      expect(windows.at(-1)!.param).toMatchObject({ page: 'business-detail', data: { business: '山城汽修' } }),
    );
    pressBack();
    pressBack();
    expect(joinWindowNames()).toBe('root');
  },
);

test('the shop map stays where the user has moved it when its shops reload on the way', async () => {
  startApp('wb-details');
  await vi.waitFor(() => expect(getMarkerTitles()).toHaveLength(11));
  const moveMap = vi.spyOn(leaflet.Map.prototype, 'setView');
  const before = vi.mocked(fetch).mock.calls.length;
  phone.position = { lat: 30.6, lng: 104.1 };
  refreshAllPages();
  await vi.waitFor(() => expect(vi.mocked(fetch).mock.calls.length).toBeGreaterThan(before));
  await waitForRequests();
  expect(moveMap).not.toHaveBeenCalled();
});

test('the shop list opens with a tap on its button as soon as the shops have loaded, and a failure is reported', async () => {
  setServerFailure({ kind: 'silent', path: 'wb_listall' });
  const user = startApp('wb-details');
  await tap(user, '门店列表');
  await expectToast('网络故障,请稍后再试。');
  setServerFailure();
  await tap(user, '门店列表');
  await waitForText('京安养护');
});

test('the region filter offers a retry, not "请先选择省份", without a connection', async () => {
  const user = startApp('business-lists');
  phone.online = false;
  await user.click(await screen.findByLabelText('选择省份'));
  expect(screen.queryByText(/请先选择/)).toBeNull();
  const retryButton = await screen.findByText(/点击重试/);
  phone.online = true;
  await user.click(retryButton);
  await tap(user, '四川省');
});

test('a shop for free washes shows no distance and no weekend hours if it has none', async () => {
  editResponses('Yuwash/bus_list', ({ list }) => {
    for (const shop of list) Object.assign(shop, { distance: null, start_day: null, end_day: null });
  });
  const user = startApp('business-lists-screen');
  await waitForText('净界精致洗护');
  expect(document.body.textContent).not.toContain('null');
  await tap(user, '净界精致洗护');
  expect((await waitForText(/^周六至周日营业时间/)).textContent).toBe('周六至周日营业时间：');
});

test.each([
  ['2026-12-26', '09:00-18:00'],
  ['2026-12-28', '08:30-19:00'],
])('the shop list of %s shows the opening hours of that day', async (day, hours) => {
  vi.setSystemTime(new Date(`${day}T12:00`));
  startApp('business-lists');
  await vi.waitFor(() => expect(screen.getAllByText(/^\d\d:\d\d-/)[0]!.textContent).toBe(hours));
});

test('a map without shops says so', async () => {
  editResponses('REPAIR/wb_listall', reply => Object.assign(reply, { list: {} }));
  startApp('wb-details');
  await waitForText('暂无商家');
});

test("a late answer doesn't list the cities of another province", async () => {
  const held = holdRequests('/51.json');
  const user = startApp('business-lists');
  for (const province of ['四川省', '重庆市']) {
    await user.click(await screen.findByLabelText('选择省份'));
    await tap(user, province);
    await user.click(await screen.findByLabelText('选择城市'));
  }
  await waitForText('全部');
  for (const goOn of held) goOn();
  await waitForRequests();
  expect(getTopWindowQueries().queryByText('成都市')).toBeNull();
});

test('a city has all its shops, however they write their province', async () => {
  const shops = (getExample('business-lists').data as { data: RepairShopRecord[] }).data;
  const user = startApp('business-lists', { data: { data: shops.map(shop => ({ ...shop, province: '四川' })) } });
  for (const [level, region] of [
    ['选择省份', '四川省'],
    ['选择城市', '成都市'],
    ['选择区县', '全部'],
  ] as const) {
    await user.click(await screen.findByLabelText(level));
    await tap(user, region);
  }
  await waitForText(shops.find(({ city }) => city === '成都市')!.business);
});

test('a merchant opens from the map of local merchants, and going back closes it', async () => {
  const user = startApp('life-map');
  await user.click(await screen.findByTitle('巷口咖啡'));
  await vi.waitFor(() => expect(windows.at(-1)!.frames).toHaveLength(1));
  pressBack();
  await user.click(screen.getByLabelText('返回'));
  expect(joinWindowNames()).toBe('root');
});

test('a shop application names a missing or wrong field, and a double tap sends it only once', async () => {
  const user = startApp('wb-sign-up');
  const fill = async (field: string, text: string) => {
    await fireEvent.update(await screen.findByPlaceholderText(field), text);
  };
  const expectFormError = async (text: string) => {
    await tap(user, '提交');
    await expectToast(text);
  };
  await expectFormError('店铺名称不能为空');
  await fill('请输入店铺名称', '小陈快修');
  await expectFormError('请选择城市');
  await tap(user, '城市', '成都市');
  await fill('请输入店铺详细地址', '一环路1号');
  await fill('请输入联系人姓名', '陈实');
  await fill('请输入联系人电话', '12412345678');
  await expectFormError('请输入正确的手机号');
  await fill('请输入联系人电话', '13612345678');
  await expectFormError('请选择合作服务内容');
  await tap(user, /其他/, /洗车美容/);
  await fill('请输入其他意向', '代客取送车');
  const send = getTopWindowQueries().getByText('提交');
  send.click();
  send.click();
  await expectToast('提交成功，工作人员会尽快与您联系');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root'));
  expect(shopApplications).toEqual([{ shop: '小陈快修', tel: '13612345678', services: [7, 3] }]);
});
