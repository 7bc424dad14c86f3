import { cleanup, screen } from '@testing-library/vue';
import { afterEach, expect, test, vi } from 'vitest';
import { dialog, toast } from '@/engine/dialogs';
import { store } from '@/engine/store';
import type { PageName } from '@/engine/windows';
import { setServerFailure } from '../../../standin/failure';
import {
  answerDialogContaining,
  answerDialogOfKind,
  expectToast,
  joinWindowNames,
  pressButton,
  tap,
  tapOnScreen,
  waitForRequests,
  waitForText,
} from '../../../tests/actions';
import { startApp } from '../../../tests/start-app';
import { refreshAllPages } from './auto-refresh';
import { NO_PARTNER_TEXT } from './partners';
import { settings } from './settings';

const setMissingPartners = (names: string) => {
  document.documentElement.dataset.missing = names;
};
const originalSettings = { ...settings };
afterEach(() => {
  Object.assign(settings, originalSettings);
  delete document.documentElement.dataset.missing;
});

test.each<[partner: string, page: PageName]>([
  ['map', 'addOil'],
  ['map', 'drive-nagative'],
  ['map', 'drive-nearby'],
  ['map', 'car-wash-yuyue'],
  ['charging', 'cardian'],
  ['fuel', 'addoil-orders'],
  ['storage', 'srb-join-we'],
  ['storage', 'srb-mutual-aid-application'],
])('without the partner %s the page %s says that it is not available yet, and can be left', async (partner, page) => {
  setMissingPartners(`alipay ${partner}`);
  const user = startApp(page);
  await waitForText(NO_PARTNER_TEXT);
  await user.click(screen.getByLabelText('返回'));
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root'));
});

test("without the dashcams' cloud their panel on the home says that it is not available yet", async () => {
  setMissingPartners('alipay cloud');
  startApp('vtl-index-frame');
  await waitForText(NO_PARTNER_TEXT);
});

test('without a map service the home still takes a chosen city, and keeps it when it loads again', async () => {
  setMissingPartners('map');
  setServerFailure({ kind: 'refused', path: '/map/' });
  const user = startApp();
  await tap(user, '成都市', '重庆市');
  await vi.waitFor(() => expect(store.get('home_city')).toBe('重庆市'));
  refreshAllPages();
  await waitForRequests();
  expect([store.get('home_city'), screen.queryByText(/距市中心/)]).toEqual(['重庆市', null]);
});

test('without a storage a member of the plan can still top up', async () => {
  setMissingPartners('storage');
  startApp('srb-pay-meony');
  await screen.findByText('支付方式');
});

test('without a storage the user learns it before he takes a photo', async () => {
  setMissingPartners('storage');
  const user = startApp('user-feed-back');
  await user.click(await screen.findByLabelText('添加图片'));
  await expectToast(NO_PARTNER_TEXT);
});

const getWays = () => screen.queryAllByRole('radio').map(way => [way.textContent, way.getAttribute('aria-checked')]);
test('only ways to pay that have a gateway are offered, and the first one is chosen', async () => {
  setMissingPartners('alipay');
  startApp('user-cash-recharge');
  await vi.waitFor(() => expect(getWays()).toEqual([['微信', 'true']]));
});

test('where no way to pay is left, the button says so and orders nothing', async () => {
  setMissingPartners('alipay wxpay');
  const user = startApp('user-cash-recharge');
  await user.type(await screen.findByPlaceholderText('请输入5000以内的整数'), '88');
  vi.mocked(fetch).mockClear();
  await tapOnScreen(user, '立即充值');
  await expectToast('在线支付暂未开通');
  expect([getWays(), vi.mocked(fetch).mock.calls]).toEqual([[], []]);
});

test('where nobody would tell the agency of it, the wallet pays no inspection', async () => {
  settings.inspectionPath = '';
  startApp('car-year-order');
  await vi.waitFor(() => expect(getWays().map(([way]) => way)).toEqual(['支付宝', '微信']));
  cleanup();
  const user = startApp('car-wait-pay');
  await tap(user, '立即支付');
  await expectToast('请重新下单');
});

test('without the pay pages for fuel, the user is sent to the till', async () => {
  setMissingPartners('fuelpay');
  const user = startApp('gas-station-details');
  await tap(user, '确定');
  await answerDialogContaining('请到收银台付款');
});

test('without the fuel platform, users see the stations with the prices of the user service', async () => {
  setMissingPartners('fuel');
  setServerFailure({ kind: 'silent', path: '/fuel/' });
  startApp('addOil');
  await vi.waitFor(() => expect(document.querySelectorAll('.station').length).toBeGreaterThan(0));
});

test('without the car-wash service, its orders have no button, and Moments get the link of an invitation', async () => {
  setMissingPartners('carwash');
  setServerFailure({ kind: 'silent', path: '/carwash/' });
  startApp('user-mall-orders');
  await screen.findByText('车务订单');
  expect(screen.queryByText('洗车订单')).toBeNull();
  cleanup();
  const user = startApp('member-month');
  await pressButton(user, '分享');
  await answerDialogOfKind('sheet', 1);
  expect(await answerDialogOfKind('app', 0)).toContain('share_code=880001');
});

test('a withdrawal that could not be signed is refused before the password', async () => {
  settings.withdrawalPrefix = '';
  const user = startApp('user-cash-in');
  await tap(user, '确定提现');
  await expectToast('提现暂未开通');
});

test("where the dashcam's Wi-Fi can't be reached, nobody is sent there", async () => {
  setMissingPartners('hotspot');
  startApp('vtl-uplode-video');
  await waitForText('确认上传');
  await waitForRequests();
  expect(dialog.value).toBeUndefined();
  cleanup();
  const user = startApp('vtl-shebei-fun');
  await answerDialogContaining('还有5天到期', 0);
  await tap(user, '立即连接');
  await vi.waitFor(() => expect(toast.value).toBeDefined());
  expect(joinWindowNames()).toBe('root vtl-shebei-fun');
});

test('the page that activates ETC says so if there is nowhere to apply for it', async () => {
  settings.etcApply = '';
  startApp('vtl-Activate-etc');
  await waitForText('ETC申办暂未开通');
});
