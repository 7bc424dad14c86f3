import { cleanup, fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { answerDialog, dialog } from '@/engine/dialogs';
import { refreshAllPages } from '@/widget/script/auto-refresh';
import { setServerFailure } from '../../../standin/failure';
import { calculateBalance, addMovement } from '../../../standin/money';
import { expireAndListServiceOrders } from '../../../standin/service-orders';
import { getDemoUser } from '../../../standin/world';
import {
  logIn,
  joinWindowNames,
  expectToast,
  tap,
  waitForRequests,
  enterPassword,
  fillIn,
} from '../../../tests/actions';
import { answerWith, getRequests, holdRequests, replaceInResponses } from '../../../tests/requests';
import { startApp } from '../../../tests/start-app';

const findCardOrders = () =>
  expireAndListServiceOrders(getDemoUser('owner')).filter(
    ({ card }) => card && card.flue_idcard !== '9130010020268866',
  );
const getChosenAmounts = () =>
  [...document.querySelectorAll('.amounts [aria-pressed=true] b')].map(({ textContent }) => textContent);
const getBalances = () =>
  (['wallet', 'bamboo'] as const).map(account => calculateBalance(getDemoUser('owner'), account).toNumber());

test("driving restrictions are requested with the short name of the city and today's date", async () => {
  const user = startApp('car-limited-drive', { data: undefined });
  await tap(user, '查询');
  await screen.findByText('请选择查询城市');
  await tap(user, '城市选择', '成都市', '查询');
  await screen.findByText('限行尾号');
  expect(Object.fromEntries(getRequests('Jisu/cityQuery')[0]!)).toEqual({
    city: '成都',
    date: new Date().toLocaleDateString('sv'),
  });
});

test('the valuation needs all details of the car and shows a result for the chosen condition', async () => {
  const user = startApp('car-value-computed');
  const estimate = () => tap(user, '一键估值');
  await estimate();
  await screen.findByText('请选择车型');
  await tap(user, '车型', '星驰', 'e5', '2022款 1.5T 自动 舒适版');
  expect(joinWindowNames()).toBe('root carValue');
  await estimate();
  await screen.findByText('请选择上牌时间');
  await tap(user, '上牌时间', '确定');
  await estimate();
  await screen.findByText('请选择上牌地区');
  await tap(user, '上牌地区');
  await waitForRequests();
  await tap(user, '确定');
  await screen.findByText('四川省成都市');
  await user.click(screen.getByPlaceholderText('请输入颜色'));
  await estimate();
  await screen.findByText('请填写颜色');
  await user.type(screen.getByPlaceholderText('请输入颜色'), '薄荷绿');
  await estimate();
  await screen.findByText('请填写行驶里程');
  await user.type(screen.getByPlaceholderText('请输入行驶公里数'), '80000');
  await estimate();
  await tap(user, '极差车况');
  await screen.findByText('商家销售价-极差');
  expect(Object.fromEntries(getRequests('Jzgu/estimate')[0]!)).toMatchObject({
    colorname: '薄荷绿',
    colorid: '0',
    mileage: '80000',
    carname: '星驰 e5 2022款 1.5T 自动 舒适版',
  });
});

test('Back leads from the versions of a car to its series, and then to the makes', async () => {
  const user = startApp('public/car-valuation-brand');
  await tap(user, '星驰', 'e5');
  await screen.findByText('2022款 1.5T 自动 舒适版');
  pressBack();
  await screen.findByText('e5');
  expect(joinWindowNames()).toMatch(/carValuationInfo$/);
  pressBack();
  expect(joinWindowNames()).not.toContain('carValuationInfo');
});

test('a series without versions says so', async () => {
  answerWith('Jzgu/getStyle', { errorCode: 0, body: [] });
  const user = startApp('public/car-valuation-info');
  await tap(user, 'M7');
  await screen.findByText('暂时还没有数据');
});

test('cities that failed to load are requested again when the user chooses the region', async () => {
  setServerFailure({ kind: 'silent', path: 'getProvCityList' });
  const user = startApp('car-value-computed');
  await screen.findByText('车型');
  await waitForRequests();
  setServerFailure();
  await tap(user, '上牌地区', '成都市', '确定');
  await screen.findByText('四川省成都市');
});

test("a late reply doesn't turn the wheel back on which the user chooses the region", async () => {
  const held = holdRequests('getProvCityList');
  const user = startApp('car-value-computed');
  await tap(user, '上牌地区', '重庆市');
  for (const goOn of held) goOn();
  await waitForRequests();
  await tap(user, '确定');
  await screen.findByText(/^重庆市/);
});

test('a fuel card recharge that the issuer refuses is refunded completely', async () => {
  const before = getBalances();
  const user = startApp('car-oil');
  await screen.findByDisplayValue('9130010020268866');
  await tap(user, '中国石化', '其他金额');
  await fireEvent.update(screen.getByPlaceholderText('请输入卡号'), '1000110000000000');
  const amount = await screen.findByPlaceholderText('请输入大于10元的整数');
  await user.type(amount, '10');
  await tap(user, '提交信息');
  await expectToast('请输入大于10元的整数');
  await fireEvent.update(amount, '135');
  await tap(user, '提交信息');
  await screen.findByText('加油卡卡号不存在');
  await fireEvent.update(screen.getByPlaceholderText('请输入卡号'), '1000110000009999');
  await tap(user, '提交信息', '钱包');
  await user.click(screen.getByRole('button', { name: '支付' }));
  await enterPassword();
  expect((await vi.waitUntil(() => dialog.value)).text).toBe('加油卡已被锁定，充值失败;\n已退款至钱包');
  answerDialog(0);
  expect(findCardOrders()).toMatchObject([{ amount: '135', state: '办理失败', card: { chargetype: '中国石化' } }]);
  expect(getBalances()).toEqual(before);
});

test("the saved fuel card's number doesn't go to the other issuer, and a typed amount keeps its point", async () => {
  const user = startApp('car-oil');
  await screen.findByDisplayValue('9130010020268866');
  await tap(user, '中国石化');
  const number = screen.getByPlaceholderText<HTMLInputElement>('请输入卡号');
  expect(number.value).toBe('');
  await tap(user, '中国石油');
  expect(number.value).toBe('9130010020268866');
  await tap(user, '中国石化', '其他金额');
  await user.type(number, '100011000000123');
  await tap(user, '提交信息');
  await expectToast('油卡卡号应为16位或19位数字');
  await user.type(number, '4');
  await fillIn(user, '请输入大于10元的整数', '50.5');
  await tap(user, '提交信息');
  await expectToast('请输入大于10元的整数');
  await fillIn(user, '请输入大于10元的整数', '500.0');
  await tap(user, '提交信息', '支付');
  expect(findCardOrders()).toMatchObject([{ amount: '500', card: { flue_idcard: '1000110000001234' } }]);
});

test('amounts of a fuel card stay apart if the server sends their numbers as such', async () => {
  replaceInResponses('Juhe/getCardInfo', /"(proid|cardnum)":"(\d+)"/g, '"$1":$2');
  const user = startApp('car-oil');
  await tap(user, '中国石化', '其他金额');
  expect(getChosenAmounts()).toEqual(['其他金额']);
});

test.each([
  // Issuer chosen before the retry; card number and issuer in the form afterwards
  [undefined, '9130010020268866', '中国石油'],
  ['中国石化', '', '中国石化'],
])(
  'a retry fills in the saved fuel card unless the user has chosen another issuer (%s)',
  async (chosen, number, issuer) => {
    setServerFailure({ kind: 'silent', path: 'Juhe/getUserCard' });
    const user = startApp('car-oil');
    await screen.findByText(/点击重试/);
    if (chosen) await tap(user, chosen);
    setServerFailure();
    await tap(user, /点击重试/);
    await waitForRequests();
    expect(screen.getByPlaceholderText<HTMLInputElement>('请输入卡号').value).toBe(number);
    expect(screen.getByRole('button', { name: issuer, pressed: true })).toBeTruthy();
  },
);

test('the chosen amount of a fuel card recharge stays chosen after a retry', async () => {
  setServerFailure({ kind: 'silent', path: 'Juhe/getUserCard' });
  const user = startApp('car-oil');
  await screen.findByText(/点击重试/);
  await tap(user, '200元');
  setServerFailure();
  await tap(user, /点击重试/);
  await waitForRequests();
  expect(getChosenAmounts()).toEqual(['200元']);
});

test.each([
  ['win-resque', 'Nsas/getServiceList', '购买'],
  ['index-frame1', 'Car/allCarList', '添加车辆'],
  ['car-oil', 'Juhe/getUserCard', '100元'],
] as const)(
  '%s stays usable after a refused request, and only logged-in users see a retry',
  async (page, path, text) => {
    setServerFailure({ kind: 'unable', path });
    for (const as of ['guest', 'owner'] as const) {
      startApp(page, { as });
      await screen.findByText(text);
      await waitForRequests();
      expect(screen.queryAllByText(/点击重试/)).toHaveLength(as === 'owner' ? 1 : 0);
      cleanup();
    }
  },
);

test('the fuel card page shows why the user service refuses a recharge', async () => {
  answerWith('Juhe/getOrderSn', { status: 201, msg: '今天的充值次数已用完' });
  const user = startApp('car-oil');
  await screen.findByDisplayValue('9130010020268866');
  await tap(user, '提交信息');
  await expectToast('今天的充值次数已用完');
});

test.each(['user-resque-pay', 'flow-recharge'] as const)(
  '%s updates the wallet balance after a payment',
  async page => {
    startApp(page);
    await screen.findByText(/2718\.40/);
    addMovement(getDemoUser('owner'), 'wallet', 'OUT', '18.40', '提现');
    refreshAllPages();
    await screen.findByText(/2700\.00/);
  },
);

test('the fuel card page fills in the card that was recharged last', async () => {
  const user = startApp('car-oil');
  expect(await screen.findByDisplayValue('9130010020268866')).toBeTruthy();
  await tap(user, '中国石化', '200元');
  expect(getChosenAmounts()).toEqual(['200元']);
  await fireEvent.update(screen.getByPlaceholderText('请输入卡号'), '1000110000001234');
  await tap(user, '提交信息', '支付宝');
  await user.click(screen.getByRole('button', { name: '支付' }));
  await vi.waitUntil(() => dialog.value?.text?.includes('加油卡卡号:1000110000001234'));
  answerDialog(0);
  await user.click(await screen.findByRole('button', { name: '确认付款' }));
  await screen.findByText('支付成功!');
  expect(findCardOrders()).toMatchObject([{ amount: '200', state: '已完成', card: { chargetype: '中国石化' } }]);
  cleanup();
  startApp('car-oil');
  await screen.findByDisplayValue('1000110000001234');
  expect(screen.getByRole('button', { name: '中国石化', pressed: true })).toBeTruthy();
});

test('the fuel card page fills in the saved card of a guest who logs in there', async () => {
  const user = startApp('car-oil', { as: 'guest' });
  await tap(user, '提交信息');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root carOil login'));
  await logIn(user);
  await screen.findByDisplayValue('9130010020268866');
  await waitForRequests();
  expect(joinWindowNames()).toBe('root carOil');
});

test('guests can open the tiles of the service grid, and see more of them after logging in', async () => {
  const user = startApp('car-more', { as: 'guest' });
  await screen.findByText('意见反馈');
  expect(screen.queryByText('车主课堂')).toBeNull();
  await tap(user, '加油卡充值', '提交信息');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root carMore carOil login'));
  expect(screen.queryByText('会员中心')).toBeNull();
  await logIn(user);
  await screen.findByText('会员中心');
});
