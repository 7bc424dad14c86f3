/*
 * Drives the device pages the way a user does, against a simulated server, and checks windows,
 * texts and requests. A test starts a page with `startApp`, acts through taps and dialogs, and
 * waits for the result; a few call the server's handlers directly. Server failures, edited replies
 * and a replaced `fetch` have to be in place before the request they should affect. Some tests
 * also change the simulated server's own data, such as balances, orders and devices, to reach a
 * state quickly.
 */
import type { UserEvent } from '@testing-library/user-event';
import { cleanup, fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { clearOverlays, dialog, toast } from '@/engine/dialogs';
import { endScan } from '@/engine/modules/scanner';
import { closeWin, windows } from '@/engine/windows';
import { refreshAllPages } from '@/widget/script/auto-refresh';
import { apiProxy } from '../../../../host/app';
import { pressCaseButton } from '../../../../standin/decisions';
import { setServerFailure } from '../../../../standin/failure';
import { kelvardDeviceHandlers } from '../../../../standin/kelvard';
import { kelvardDevices } from '../../../../standin/kelvard/devices';
import { orders } from '../../../../standin/mall/orders';
import { calculateBalance, addMovement } from '../../../../standin/money';
import { getTimeText } from '../../../../standin/times';
import { getDemoUser, smsCodes } from '../../../../standin/world';
import {
  answerDialogContaining,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  waitForRequests,
  enterPassword,
} from '../../../../tests/actions';
import { editResponses, getRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';
import { getSpeedColour } from './speed-bands';

/**
 * Windows underneath stay in the document with back buttons of their own, so the selector takes
 * the last window's.
 */
const tapBack = (user: UserEvent) => user.click(document.querySelector('.window:last-of-type .van-nav-bar__left')!);

// The plates cover the device states: one works, one is not bound, one was never bought. The last
// two rows show tiles that don't depend on the device: the car without one is asked for its
// authentication or gets the insurance page at once.
test.each([
  // Car, tile, question that the user accepts, the window that opens
  ['川A8Z66K', '汽车安全', undefined, 'carAlarmSet'],
  ['川AD39201', '汽车安全', '您还未绑定Kelvard', 'carObdBind'],
  ['川B5K718', '行车管理', '您还未购买Kelvard', 'shopInfo'],
  ['川B5K718', '车辆体检', '您还未购买Kelvard', 'shopInfo'],
  ['川B5K718', '违章查询', '您的车辆未认证', 'carAuth'],
  ['川B5K718', '定制车险', undefined, 'bxIndex'],
])('for the car %s, a tap on "%s" asks %s and opens %s', async (plate, tile, question, opened) => {
  const user = startApp('index-frame1', { param: { plate } });
  await screen.findByText(plate, { selector: 'header b' });
  await tap(user, tile);
  if (question) await answerDialogContaining(question);
  await vi.waitFor(() => expect(joinWindowNames()).toBe(`root travel ${opened}`));
});

test('"车辆体检" opens the condition of the car that has the device', async () => {
  const user = startApp('index-frame1', { param: { plate: '川A8Z66K' } });
  await screen.findByText('川A8Z66K', { selector: 'header b' });
  await tap(user, '车辆体检');
  const { param } = await vi.waitUntil(() => windows.find(({ name }) => name === 'obdInfo'));
  // The address comes without a scheme, so one is put in front before the page is requested. Its
  // text is checked in the reply, not on screen.
  const { url } = param as { url: string };
  expect(await (await apiProxy.request(`http://${url}`)).text()).toContain('电瓶电压');
});

test('a tile asks a guest to add a car, and loads the cars again if they failed to load', async () => {
  const guest = startApp('index-frame1', { as: 'guest' });
  await waitForText('请添加您的车辆');
  await tap(guest, '一键求救');
  await expectToast('请添加您的车辆');
  // Removes the guest's page, so that the searches below can't find its texts.
  cleanup();
  // Only the first request for the cars fails. The tap on the tile then loads them again and goes
  // on to its page without a second tap.
  setServerFailure({ kind: 'silent', path: 'Car/allCarList', times: 1 });
  const user = startApp('index-frame1');
  await waitForText(/点击重试/);
  await tap(user, '一键求救');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root travel carEmergency'));
});

test('the addresses of shock warnings are requested one after the other, and not again by a reload', async () => {
  // Taken before the replacement below is set; read afterwards, it would be the replacement
  // itself, which would then call itself without end.
  const originalFetch = vi.mocked(fetch).getMockImplementation()!;
  let running = 0;
  let maxRunning = 0;
  vi.mocked(fetch).mockImplementation(async (...args) => {
    if (!String(args[0]).startsWith('/map/')) return originalFetch(...args);
    // Counts a request before it starts and keeps the peak: two overlapping lookups would make it
    // 2, even if both had ended by the time of the check.
    maxRunning = Math.max(maxRunning, ++running);
    return originalFetch(...args).finally(() => {
      running--;
    });
  });
  startApp('odb-shock-warn');
  // At least two addresses must have arrived, since a single lookup could never overlap with
  // another and the check for 1 would prove nothing.
  await vi.waitFor(() =>
    expect(
      [...document.querySelectorAll('article p')].filter(paragraph => paragraph.textContent).length,
    ).toBeGreaterThan(1),
  );
  await waitForRequests();
  expect(maxRunning).toBe(1);

  const countRequests = (path: string) => getRequests(path).length;
  const lookups = countRequests('/map/');
  refreshAllPages();
  // One request comes from opening the page and one from the refresh. Waiting for the second makes
  // sure that the reload really happened before the map requests are counted again.
  await vi.waitFor(() => expect(countRequests('Obd/shakeAlert')).toBe(2));
  await waitForRequests();
  expect(countRequests('/map/')).toBe(lookups);
});

test('a car whose picture fails to load shows the default picture', async () => {
  startApp('index-frame1');
  const picture = await screen.findByAltText('川A8Z66K');
  await fireEvent.error(picture);
  expect(picture.getAttribute('src')).toBe('/image/default-car.svg');
});

test('an expired plan is renewed from a tile, which then opens its page', async () => {
  // The same tile is tapped twice. The first tap ends with the payment, because an accepted
  // renewal doesn't open the tile's page; the second one must find the plan renewed without the
  // app being restarted.
  const user = startApp('index-frame1', { as: 'merchant' });
  await tap(user, '震动警告');
  await answerDialogContaining('您的Kelvard使用期限到期');
  await user.click(await screen.findByRole('button', { name: '立即支付' }));
  await enterPassword();
  await screen.findByText('支付成功!');
  await waitForRequests();
  await tapBack(user);
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root travel'));
  await tap(user, '震动警告');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root travel shock_warn'));
});

test("renewing the plan for a year doesn't change the number of days already used", async () => {
  const user = startApp('flow-recharge');
  await user.click(await screen.findByRole('button', { name: '立即支付' }));
  await enterPassword();
  await screen.findByText('支付成功!');
  await waitForRequests();
  // Paying here asks nothing afterwards, unlike paying on the way to a binding, where a dialog
  // tells the user to tap the binding button again.
  expect(dialog.value).toBeUndefined();
  cleanup();
  startApp('car-OBD');
  // 163 days used and 567 left make the 730 checked below, two years of 365 days. A renewal that
  // started the plan afresh would change the 163.
  await screen.findByText('已用163天,剩余567天');
  await screen.findByText('730');
});

test('a new shock leaves the addresses of the others on screen', async () => {
  startApp('odb-shock-warn');
  // `waitUntil` returns the first truthy value, so this waits for exactly three addresses and then
  // yields their elements.
  const list = (
    await vi.waitUntil(() => screen.queryAllByText(/省.+区/).length === 3 && screen.getAllByText(/省.+区/))
  ).map(({ textContent }) => textContent);
  // From here on a lookup is refused, so an old row that was looked up again would lose its
  // address and show the error text.
  setServerFailure({ kind: 'refused', path: 'geocode' });
  // The new shock goes to the front and moves the others down by one, which would expose addresses
  // kept by row index. Its changed longitude makes it a position without a known address.
  editResponses('Obd/shakeAlert', reply => reply.list.unshift({ ...reply.list[0]!, lon: 104.5 }));
  refreshAllPages();
  await screen.findByText('无法获取震动地址');
  expect(screen.getAllByText(/省.+区/).map(({ textContent }) => textContent)).toEqual(list);
});

test.each([
  ['car-2', 'carObd'],
  ['', 'carObdBind'],
])('an unbound device of the car "%s" opens %s', async (car_guid, opened) => {
  // Changes the first device that is shipped but not bound. With a car's guid the tap leads to
  // that car's device page, with an empty one to the binding form.
  editResponses('Obd/obdCenter', ({ obd_list: { list } }) =>
    Object.assign(
      list.find(({ status }) => status === 'YFH')!,
      { car_guid },
    ),
  );
  const user = startApp('odb-my-odb');
  await tap(user, '未绑定');
  expect(joinWindowNames()).toBe(`root newmyodb ${opened}`);
});

test('the details of a car without a device lead to the binding', async () => {
  const user = startApp('car-OBD', { data: 'car-3' });
  await tap(user, '绑定Kelvard');
  expect(joinWindowNames()).toBe('root carObd carObdBind');
});

test('the user scans a device, pays for its plan, and binds it only once with a double tap', async () => {
  const partner = getDemoUser('partner');
  // Takes out the whole balance, so that the first attempt to pay fails for lack of money.
  addMovement(partner, 'wallet', 'OUT', calculateBalance(partner, 'wallet'), '提现');
  const user = startApp('odb-my-odb', { as: 'partner' });
  await tap(user, '绑定Kelvard');
  const scan = () => user.click(screen.getByRole('button', { name: '扫码' }));
  await screen.findByText('立即绑定');
  await scan();
  // A scan that ends without a result must leave the form usable. The next one yields a text that
  // isn't a device number, which the form turns down by its length.
  endScan();
  await scan();
  endScan('https://other.example');
  await tap(user, '立即绑定');
  await answerDialogContaining('Kelvard号位数不正确!');
  await scan();
  endScan('860412230022');
  // A wrong code on purpose: the form accepts its four digits, and it is refused only when the
  // binding is sent, after the plan has been paid.
  await user.type(screen.getByPlaceholderText('请输入4位Kelvard安全码'), '0000');
  await tap(user, '立即绑定');
  await answerDialogContaining('请选择要绑定的车辆！');
  await tap(user, '选择绑定的车辆', '川AF6T018');

  // Goes from the form to the pay button. It runs twice, first with an empty wallet and then with
  // 500 in it, and has to pass both confirmations each time.
  const pay = async () => {
    await tap(user, '立即绑定');
    await answerDialogContaining('确认为该车绑定Kelvard？');
    await answerDialogContaining('860412230022');
    await screen.findByText('Kelvard编号：860412230022');
    await user.click(await screen.findByRole('button', { name: '立即支付' }));
  };
  await pay();
  await answerDialogContaining('您的余额不足,是否前往充值?', 1);
  // Closes the payment window, so that the second `pay` starts from the form again.
  closeWin('obdFlowPay');
  addMovement(partner, 'wallet', 'IN', '500', '充值');
  await pay();
  await enterPassword();
  await screen.findByText('支付成功!');
  await answerDialogContaining('请返回并再次点击“立即绑定”');
  await waitForRequests();
  await tapBack(user);
  expect(joinWindowNames()).toBe('root newmyodb carObdBind');

  // The form is still filled in.
  await tap(user, '立即绑定');
  // With the plan paid, the same button now sends the binding instead of opening the payment, and
  // the wrong code comes to light.
  await answerDialogContaining('确认为该车绑定');
  await screen.findByText('安全码不正确');
  // Replaces the whole value; typing would add to the 0000 already there.
  await fireEvent.update(screen.getByPlaceholderText('请输入4位Kelvard安全码'), '0022');
  const button = screen.getByText('立即绑定');
  // Two direct clicks with no wait between them, so the second one comes before the page can react
  // to the first.
  button.click();
  button.click();
  await answerDialogContaining('确认为该车绑定');
  await screen.findByText('绑定成功');
  // One request was refused for the wrong code and one came from the double tap; a third would
  // mean that both clicks were sent.
  expect(getRequests('Obd/obdBind')).toHaveLength(2);
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root newmyodb'));
  await screen.findByText('绑定车辆:川AF6T018');
});

test("a failed refresh of the car's position shows an error and keeps the map", async () => {
  const user = startApp('obd-location', { data: { carGuid: 'car-1' } });
  await screen.findByText('刷新位置');
  // Set only after the first position is on screen, so that there is a map to keep.
  setServerFailure({ kind: 'silent', path: 'Obd/location' });
  await tap(user, '刷新位置');
  await screen.findByText('网络故障,请稍后再试。');
  expect(screen.queryByText('刷新位置')).not.toBeNull();
});

test("the address of an earlier position doesn't replace that of the car's newest one", async () => {
  const originalFetch = vi.mocked(fetch).getMockImplementation()!;
  // Collects the resolvers of the address requests in the order they were made, which lets the
  // test answer them in any order.
  const answers: ((address: string) => void)[] = [];
  vi.mocked(fetch).mockImplementation(async (...args) => {
    if (!String(args[0]).startsWith('/map/')) return originalFetch(...args);
    const formatted_address = await new Promise<string>(resolve => {
      answers.push(resolve);
    });
    return Response.json({ status: '1', info: 'OK', regeocode: { formatted_address, addressComponent: {} } });
  });
  const user = startApp('obd-location', { data: { carGuid: 'car-1' } });
  await tap(user, '刷新位置');
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  // The newest request is answered first. The late answer to the older one, index 0, must then be
  // dropped.
  answers[1]!('天府大道');
  await screen.findByText('天府大道');
  answers[0]!('人民南路');
  // Gives the late answer time to take effect; without this wait the last check could pass before
  // the wrong address appears.
  await waitForRequests();
  await screen.findByText('天府大道');
});

test('a device bought in the mall counts as owned once paid, and can be bound after shipping', async () => {
  const caller = { user: getDemoUser('owner') };
  // Lists `obd` for each of the owner's cars: a device number, YES or NO. Below, the third car
  // turns from NO to YES with the order, shipping changes nothing here, and the binding replaces
  // the second car's YES with the number.
  const getDeviceStates = () =>
    kelvardDeviceHandlers['Car/allCarList']({ userGuid: '' }, caller).list.map(({ obd }) => obd);
  const [first] = getDeviceStates();
  expect(getDeviceStates()).toEqual([first, 'YES', 'NO']);
  const order = orders.find(({ number }) => number === 'SC20261180')!;
  order.parcels[0]!.lines[0]!.goods = 'goods-obd';
  expect(getDeviceStates()).toEqual([first, 'YES', 'YES']);
  pressCaseButton({ kind: '商城发货', id: order.parcels[0]!.number, label: '发货' });
  expect(getDeviceStates()).toEqual([first, 'YES', 'YES']);
  startApp('odb-my-odb');
  await screen.findByText('订单号:SC20261180');

  // Shipping has put the new device at the end of the list, so this must come after the button
  // press above.
  const { number: obd, code } = kelvardDevices.at(-1)!;
  expect(kelvardDeviceHandlers['Obd/obdBind']({ carGuid: 'car-2', obd, code }, caller)).toMatchObject({
    msg: '绑定成功',
  });
  expect(getDeviceStates()).toEqual([first, obd, 'YES']);
});

test('the card, the trips and the score show the same distance since the device was bound', async () => {
  // The distance of today depends on the time of day, so the clock is set to 13:00, whenever the
  // test runs.
  vi.setSystemTime(new Date().setHours(13, 0, 0, 0));
  const { number } = kelvardDevices[0]!;
  const [card] = kelvardDeviceHandlers['Car/allCarList']({ userGuid: '' }, { user: getDemoUser('owner') }).list;
  startApp('today-journey', { data: { obd: number } });
  await screen.findByText(`${card!.route}km`);
  // Rules out that the figures agree only because all of them are 0.
  expect(Number(card!.route)).toBeGreaterThan(0);
  cleanup();
  startApp('car-danger', { data: { obd: number } });
  await screen.findByText(new RegExp(`行驶${card!.route}km`));
  cleanup();
  // Binding the device just now leaves the earlier trips of today outside its time, so the list
  // must be empty.
  kelvardDevices[0]!.boundAt = getTimeText();
  startApp('today-journey', { data: { obd: number } });
  await screen.findByText('暂无行程');
});

test('a switch is undone if the server refuses, and stays on if only the reply is lost', async () => {
  const user = startApp('car-alarm-set', { data: 'car-5', as: 'partner' });
  const help = await screen.findByRole('switch', { name: '应急报警（紧急联络人）' });
  // Gives the attribute's text, 'true' or 'false', and not a boolean.
  const isOn = () => help.getAttribute('aria-checked');
  expect(isOn()).toBe('true');
  await user.click(help);
  await waitForRequests();
  expect(isOn()).toBe('false');
  // Switching off was accepted, but switching on needs a contact: the server refuses, the switch
  // goes back, and the contact page opens.
  await user.click(help);
  await screen.findByText('请先添加紧急联络人');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root carAlarmSet carEmergency'));
  closeWin('carEmergency');
  expect(isOn()).toBe('false');

  // Clears the message of the refusal, so that the check for no toast at the end sees only what
  // the lost reply causes.
  clearOverlays();
  setServerFailure({ kind: 'lost', path: 'Obd/btnConfig' });
  const tow = screen.getByRole('switch', { name: '拖车报警' });
  await user.click(tow);
  await vi.waitFor(() => expect(tow.getAttribute('aria-checked')).toBe('true'));
  await waitForRequests();
  // Checked again once the requests have ended, as a switch that was undone would pass the check
  // right after the tap.
  expect(tow.getAttribute('aria-checked')).toBe('true');
  expect(toast.value).toBeUndefined();
});

test('an emergency contact is added with the code sent to their phone, and another one is deleted', async () => {
  const user = startApp('car-emergency');
  await tap(user, '添加紧急联络人');
  await user.type(await screen.findByPlaceholderText('请输入紧急联络人手机号'), '13900000001');
  await tap(user, '获取验证码');
  await vi.waitFor(() => expect(smsCodes[0]?.tel).toBe('13900000001'));
  const code = screen.getByPlaceholderText('请输入对方收到的验证码');
  // A wrong code first: the form must stay open with its values, so that only the code needs
  // replacing.
  await user.type(code, '00');
  await tap(user, '确定并保存');
  await screen.findByText('验证码不正确');
  await fireEvent.update(code, smsCodes[0]!.code);
  await tap(user, '确定并保存');
  await screen.findByText(/13900000001/);
  await user.click(screen.getByRole('button', { name: '删除林先生' }));
  await answerDialogContaining('是否删除该紧急联络人？');
  await vi.waitFor(() => expect(screen.queryByText(/林先生/)).toBeNull());
});

test('trips are listed even if the map refuses their addresses, which 刷新 looks up again, and can be deleted', async () => {
  vi.setSystemTime(new Date().setHours(13, 0, 0, 0));
  setServerFailure({ kind: 'refused', path: 'geocode' });
  const user = startApp('today-journey');
  // More than one row must show the error, which proves that one refused lookup doesn't stop those
  // after it.
  await vi.waitFor(() => expect(screen.getAllByText('无法获取熄火地址').length).toBeGreaterThan(1));
  await waitForRequests();
  const rows = screen.getAllByText('行车轨迹').length;
  // Without an argument it ends the failure, so the lookups started by 刷新 can succeed.
  setServerFailure();
  await tap(user, '刷新');
  await vi.waitFor(() => expect(screen.queryByText(/^无法获取/)).toBeNull());
  await user.click(screen.getAllByText('删除')[0]!);
  await answerDialogContaining('确定删除该行程？');
  await vi.waitFor(() => expect(screen.queryAllByText('行车轨迹')).toHaveLength(rows - 1));
});

test("a deleted trip no longer counts in the car's distance of today", async () => {
  vi.setSystemTime(new Date().setHours(13, 0, 0, 0));
  const user = startApp('car-detail');
  // The element is kept while the trip list opens on top. The figure must fall in this window
  // underneath, without going back to it.
  const figure = (await screen.findByText('今日行程')).querySelector('b')!;
  await vi.waitFor(() => expect(Number(figure.textContent)).toBeGreaterThan(0));
  const before = Number(figure.textContent);
  await tap(user, '今日行程');
  await user.click((await screen.findAllByText('删除'))[0]!);
  await answerDialogContaining('确定删除该行程？');
  await vi.waitFor(() => expect(Number(figure.textContent)).toBeLessThan(before));
});

test('"停" draws the whole track, "重放" draws it again step by step, and each speed band includes its upper limit', async () => {
  const user = startApp('drive-line');
  // Counts the SVG paths that Leaflet draws for the track.
  const countLines = () => document.querySelectorAll('path.leaflet-interactive, svg path').length;
  await tap(user, '停');
  await vi.waitFor(() => expect(countLines()).toBeGreaterThan(100), 1000);
  await tap(user, '重放');
  await vi.waitFor(() => expect(countLines()).toBeGreaterThan(5));
  // Fewer than 50 after more than 100 shows that 重放 removed the finished track before drawing
  // anew.
  expect(countLines()).toBeLessThan(50);
  // 40, 80 and 120 still belong to the lower band, 40.5 and 121 to the next one, and a missing
  // speed is black.
  expect([40, 40.5, 80, 120, 121, undefined].map(getSpeedColour)).toEqual([
    '#339933',
    '#008AFF',
    '#008AFF',
    '#FFCC33',
    '#FF3333',
    '#000000',
  ]);
});
