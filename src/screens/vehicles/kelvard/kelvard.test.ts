import type { UserEvent } from '@testing-library/user-event';
import { cleanup, fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { answerDialog, clearDialogs, dialog, toast } from '@/engine/dialogs';
import { endScan } from '@/engine/modules/scanner';
import { closeWin } from '@/engine/windows';
import { names, says, see, tap } from '../../../../tests/hand';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';
import { decide } from '../../../../standin/decisions';
import { failNow } from '../../../../standin/failure';
import { deliverDevice, devices, kelvardAnswers } from '../../../../standin/kelvard';
import { cases } from '../../../../standin/mall/after-sales';
import { linesOf, orderOfLine, orders } from '../../../../standin/mall/orders';
import { balance, move, timeText } from '../../../../standin/money';
import { vehicles } from '../../../../standin/vehicles';
import { accountUser, messages } from '../../../../standin/world';
import { lineColour } from './bands';

const answer = async (words: string, button = 0) => {
  await vi.waitUntil(() => dialog.value?.text?.includes(words));
  answerDialog(button);
  await quiet();
};

const back = (user: UserEvent) => user.click(document.querySelector('.window:last-of-type .van-nav-bar__left')!);

test.each([
  // The car, a tile, what happens
  ['川A8Z66K', '汽车安全', 'root travel carAlarmSet'],
  ['川AD39201', '汽车安全', '您还未绑定Kelvard,请前往服务绑定'],
  ['川B5K718', '行车管理', '您还未购买Kelvard,请前往商城购买'],
  ['川B5K718', '车辆体检', '您还未安装Kelvard,该功能暂时关闭'],
  ['川B5K718', '违章查询', '该车辆未认证,请认证'],
  ['川B5K718', '定制车险', 'root travel bxIndex'],
])('%s, %s: %s', async (plate, tile, then) => {
  const user = startApp('index-frame1', { param: { plate } });
  await screen.findByText(plate, { selector: 'header b' });
  await tap(user, tile);
  if (then.startsWith('root')) await vi.waitFor(() => expect(names()).toBe(then));
  else await screen.findByText(then);
});

test('without a car a tile asks for one, and when the cars were lost it asks for them again', async () => {
  const guest = startApp('index-frame1', { as: 'guest' });
  await see('请添加您的车辆');
  await tap(guest, '一键求救');
  await says('请添加您的车辆');
  cleanup();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'silent', path: 'Car/allCarList', times: 1 });
  const user = startApp('index-frame1');
  await see(/点击重试/);
  await tap(user, '一键求救');
  await vi.waitFor(() => expect(names()).toBe('root travel carEmergency'));
});

test('the map service is asked for the place of one shock after the other', async () => {
  const send = vi.mocked(fetch).getMockImplementation()!;
  let open = 0, most = 0;
  vi.mocked(fetch).mockImplementation(async (...sent) => {
    if (!String(sent[0]).startsWith('/map/')) return send(...sent);
    most = Math.max(most, ++open);
    return send(...sent).finally(() => { open--; });
  });
  startApp('odb-shock-warn');
  await vi.waitFor(() => expect([...document.querySelectorAll('article p')].filter(place => place.textContent).length).toBeGreaterThan(1));
  await quiet();
  expect(most).toBe(1);
});

test('a car whose picture is missing has the usual one', async () => {
  startApp('index-frame1');
  const picture = await screen.findByAltText('川A8Z66K');
  await fireEvent.error(picture);
  expect(picture.getAttribute('src')).toBe('/image/default-car.svg');
});

test('a plan that has run out is renewed from the tile, which opens then', async () => {
  const user = startApp('index-frame1', { as: 'merchant' });
  await tap(user, '震动警告');
  await answer('您的Kelvard使用期限到期');
  await user.click(await screen.findByRole('button', { name: '立即支付' }));
  await fireEvent.update(await screen.findByLabelText('支付密码'), '123456');
  await screen.findByText('支付成功!');
  await quiet();
  await back(user);
  await vi.waitFor(() => expect(names()).toBe('root travel'));
  await tap(user, '震动警告');
  await vi.waitFor(() => expect(names()).toBe('root travel shock_warn'));
});

test('a year more leaves the days that were used as they are', async () => {
  const user = startApp('flow-recharge');
  await user.click(await screen.findByRole('button', { name: '立即支付' }));
  await fireEvent.update(await screen.findByLabelText('支付密码'), '123456');
  await screen.findByText('支付成功!');
  cleanup();
  startApp('car-OBD');
  await screen.findByText('已用163天,剩余567天');
  await screen.findByText('730');
});

test('a device is scanned, its plan paid once there is enough money, and bound once by two quick taps', async () => {
  const partner = accountUser('partner');
  move(partner, 'wallet', 'OUT', balance(partner, 'wallet'), '提现');
  const user = startApp('odb-my-odb', { as: 'partner' });
  await tap(user, '绑定Kelvard');
  const scan = () => user.click(screen.getByRole('button', { name: '扫码' }));
  await screen.findByText('立即绑定');
  await scan();
  endScan();
  await scan();
  endScan('https://other.example');
  await tap(user, '立即绑定');
  await answer('Kelvard号位数不正确!');
  await scan();
  endScan('860412230022');
  await user.type(screen.getByPlaceholderText('请输入4位Kelvard安全码'), '0000');
  await tap(user, '立即绑定');
  await answer('请选择要绑定的车辆！');
  await tap(user, '选择绑定的车辆', '川AF6T018');

  const pay = async () => {
    await tap(user, '立即绑定');
    await answer('确认为该车绑定Kelvard？');
    await answer('需先支付流量费');
    await user.click(await screen.findByRole('button', { name: '立即支付' }));
  };
  await pay();
  await screen.findByText('钱包余额不足');
  closeWin('obdFlowPay');
  move(partner, 'wallet', 'IN', '500', '充值');
  await pay();
  await fireEvent.update(await screen.findByLabelText('支付密码'), '123456');
  await screen.findByText('支付成功!');
  await quiet();
  await back(user);
  expect(names()).toBe('root newmyodb carObdBind');

  // All that was entered is still there.
  await tap(user, '立即绑定');
  await answer('确认为该车绑定');
  await screen.findByText('安全码不正确');
  await fireEvent.update(screen.getByPlaceholderText('请输入4位Kelvard安全码'), '0022');
  const button = screen.getByText('立即绑定');
  button.click();
  button.click();
  await answer('确认为该车绑定');
  await screen.findByText('绑定成功');
  expect(vi.mocked(fetch).mock.calls.filter(([url]) => String(url).includes('Obd/obdBind'))).toHaveLength(2);
  await vi.waitFor(() => expect(names()).toBe('root newmyodb'));
  await screen.findByText('绑定车辆:川AF6T018');
});

test('a place that could not be read again stays, and is not taken for a new one', async () => {
  const user = startApp('obd-location', { data: { carGuid: 'car-1' } });
  await screen.findByText('刷新位置');
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'silent', path: 'Obd/location' });
  await tap(user, '刷新位置');
  await screen.findByText('网络故障,请稍后再试。');
  expect(screen.queryByText('刷新位置')).not.toBeNull();
});

test('a device that was bought in the mall waits for a car from its payment on, and joins the others when it is shipped', async () => {
  const caller = { user: accountUser('owner') };
  const states = () => kelvardAnswers['Car/allCarList']({ userGuid: '' }, caller).list.map(({ obd }) => obd);
  const [first] = states();
  expect(states()).toEqual([first, 'YES', 'NO']);
  const order = orders.find(({ number }) => number === 'SC20261180')!;
  order.parcels[0]!.lines[0]!.goods = 'goods-obd';
  expect(states()).toEqual([first, 'YES', 'YES']);
  decide({ kind: '商城发货', id: order.parcels[0]!.number, label: '发货' });
  expect(states()).toEqual([first, 'YES', 'YES']);
  startApp('odb-my-odb');
  await screen.findByText('订单号:SC20261180');

  const { number: obd, code } = devices.at(-1)!;
  expect(kelvardAnswers['Obd/obdBind']({ carGuid: 'car-2', obd, code }, caller)).toMatchObject({ msg: '绑定成功' });
  expect(states()).toEqual([first, obd, 'YES']);
});

test('a device that was sent back is in no car any more, and not among the user\'s own', async () => {
  const { line: id, number } = cases.find(({ state }) => state === 'UFH')!;
  const order = orderOfLine(id)!;
  linesOf(order).find(line => line.id === id)!.goods = 'goods-obd';
  deliverDevice(order.user, order.number);
  const car = vehicles[2]!;
  car.obd = devices.at(-1)!.number;
  expect(decide({ kind: '商城售后', id: number, label: '收货并退款' })).toBe('');
  expect([car.obd, devices.some(one => one.order === order.number)]).toEqual(['NO', false]);
});

test('a car has driven as far on its card, in its trips and in its score, and not at all before its device was bound', async () => {
  vi.setSystemTime(new Date().setHours(13, 0, 0, 0));
  const { number } = devices[0]!;
  const [card] = kelvardAnswers['Car/allCarList']({ userGuid: '' }, { user: accountUser('owner') }).list;
  startApp('today-journey', { data: { obd: number } });
  await screen.findByText(`${card!.route}km`);
  expect(Number(card!.route)).toBeGreaterThan(0);
  cleanup();
  startApp('car-danger', { data: { obd: number } });
  await screen.findByText(new RegExp(`行驶${card!.route}km`));
  cleanup();
  devices[0]!.bound = timeText();
  startApp('today-journey', { data: { obd: number } });
  await screen.findByText('暂无行程');
});

test('a switch shows what the server has: it goes back when that refuses, and stays when only the answer is lost', async () => {
  const user = startApp('car-alarm-set', { data: 'car-5', as: 'partner' });
  const help = await screen.findByRole('switch', { name: '应急报警（紧急联络人）' });
  const isOn = () => help.getAttribute('aria-checked');
  expect(isOn()).toBe('true');
  await user.click(help);
  await quiet();
  expect(isOn()).toBe('false');
  await user.click(help);
  await screen.findByText('请先添加紧急联络人');
  expect(isOn()).toBe('false');

  clearDialogs();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'lost', path: 'Obd/btnConfig' });
  const tow = screen.getByRole('switch', { name: '拖车报警' });
  await user.click(tow);
  await vi.waitFor(() => expect(tow.getAttribute('aria-checked')).toBe('true'));
  await quiet();
  expect(tow.getAttribute('aria-checked')).toBe('true');
  expect(toast.value).toBeUndefined();
});

test('a contact is added with the code that was sent to it, and deleted', async () => {
  const user = startApp('car-emergency');
  await tap(user, '添加紧急联络人');
  await user.type(await screen.findByPlaceholderText('请输入紧急联络人手机号'), '13900000001');
  await tap(user, '获取验证码');
  await vi.waitFor(() => expect(messages[0]?.tel).toBe('13900000001'));
  const code = screen.getByPlaceholderText('请输入对方收到的验证码');
  await user.type(code, '00');
  await tap(user, '确定并保存');
  await screen.findByText('验证码不正确');
  await fireEvent.update(code, messages[0]!.code);
  await tap(user, '确定并保存');
  await screen.findByText(/13900000001/);
  await user.click(screen.getByRole('button', { name: '删除林先生' }));
  await answer('是否删除该紧急联络人？');
  await vi.waitFor(() => expect(screen.queryByText(/林先生/)).toBeNull());
});

test('trips appear also when the map knows no addresses, and one is deleted', async () => {
  vi.setSystemTime(new Date().setHours(13, 0, 0, 0));
  failNow({ kind: 'refused', path: 'geocode' });
  const user = startApp('today-journey');
  await vi.waitFor(() => expect(screen.getAllByText('无法获取熄火地址').length).toBeGreaterThan(1));
  await quiet();
  const rows = screen.getAllByText('行车轨迹').length;
  await user.click(screen.getAllByText('删除')[0]!);
  await vi.waitFor(() => expect(screen.queryAllByText('行车轨迹')).toHaveLength(rows - 1));
});

test('a track is drawn to its end at once by 停, and a band holds its upper bound', async () => {
  const user = startApp('drive-line');
  await tap(user, '停');
  await vi.waitFor(() => expect(document.querySelectorAll('path.leaflet-interactive, svg path').length).toBeGreaterThan(100));
  expect([40, 40.5, 80, 120, 121, undefined].map(lineColour)).toEqual(['#339933', '#008AFF', '#008AFF', '#FFCC33', '#FF3333', '#000000']);
});
