/*
 * Runs the car wash screens against a simulated server and checks what the user sees, which
 * requests go out and which windows are open. The tests open a page with startApp, act on it with
 * the helpers and wait for a text, a request or a window name. They steer the server by replacing
 * replies, setting failures or pressing the company's buttons. Where a test expects that something
 * did not happen, it first waits for requests or other content to settle, as an early check would
 * pass for the wrong reason.
 */
import { cleanup, fireEvent, screen, within } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { answerDialog, dialog, progress, toast } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { callPage } from '@/engine/windows';
import { refreshPaths } from '@/widget/script/auto-refresh';
import { pressCaseButton } from '../../../../standin/decisions';
import { setServerFailure } from '../../../../standin/failure';
import { calculateBalance } from '../../../../standin/money';
import { getDemoUser } from '../../../../standin/world';
import {
  joinWindowNames,
  waitForText,
  waitForRequests,
  tapOnScreen,
  answerDialogContaining,
  enterPassword,
} from '../../../../tests/actions';
import { answerWith, editResponses, getRequests, replaceInResponses } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

// Follows one order through booking, payment, the company's work, the review and deletion, so each
// part relies on the order that the part before has left.
test('a user books a car wash, pays for it from the order list, reviews it and deletes the order', async () => {
  // A fixed morning hour keeps the result independent of when the test runs.
  vi.setSystemTime(new Date().setHours(9, 30, 0, 0));
  const user = startApp('car-wash-server-list');
  // The location is tapped before a car is chosen, which is refused with a request to choose the
  // car.
  await tapOnScreen(user, '内外精洗', '预约', '车辆位置');
  await screen.findByText('请先选择车辆信息');
  await tapOnScreen(user, '车辆信息', '川A8Z66K');
  await screen.findByText('¥93.00');

  await tapOnScreen(user, '车辆位置');
  await vi.waitFor(() =>
    expect((screen.getByPlaceholderText('请输入要搜索的位置') as HTMLInputElement).value).toContain('天府大道'),
  );
  // The address found from the position isn't enough: without the typed detail the page stays
  // open.
  await tapOnScreen(user, '确定');
  await screen.findByText('请完善您的车辆地址信息！');
  await user.type(screen.getByPlaceholderText('请输入车辆所在位置'), 'B区036');
  // The booking window below has a button with the same text, so the last match is taken.
  await user.click(screen.getAllByText('确定').at(-1)!);
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root carWashServer serverDetail washCarYuyue'));

  await tapOnScreen(user, '预约时间', '明天');
  await user.click((await screen.findAllByText('11点')).at(-1)!);
  await tapOnScreen(user, '确定时间');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root carWashServer serverDetail washCarYuyue'));
  await tapOnScreen(user, '车身颜色', '绿色', '优惠券', '小程序洗车券');
  await screen.findByText('¥78.00');
  // Tapping the selected coupon again removes it, and once more selects it: 78 goes back to 93 and
  // then to 78, so the coupon is worth 15.
  for (const price of ['¥93.00', '¥78.00']) {
    await tapOnScreen(user, '优惠券');
    await user.click(await screen.findByRole('radio', { name: /小程序洗车券/ }));
    await screen.findByText(price);
  }
  await tapOnScreen(user, '优惠券', '不使用优惠券');
  await screen.findByText('¥93.00');
  await tapOnScreen(user, '优惠券', '小程序洗车券');
  await screen.findByText('¥78.00');
  await user.type(screen.getByPlaceholderText('请填写联系手机号码'), '13800000001');
  const submit = screen.getByText('确定');
  // Two direct clicks without an await between them reach the button before the first request can
  // finish; just one order may result.
  submit.click();
  submit.click();
  await answerDialogContaining('支付金额:78.00元');
  await waitForRequests();
  expect(getRequests('save_order')).toHaveLength(1);
  // The hour is shown as 11点 but sent as 11:00:00.
  expect(getRequests('save_order')[0]!.get('bookTime')).toMatch(/ 11:00:00$/);
  await tapOnScreen(user, '立即支付');
  await answerDialogContaining('确认购买该项服务？');
  // Declining here leaves an unpaid order, which the list then offers for payment.
  await user.click(await screen.findByRole('button', { name: '取消' }));
  await waitForRequests();
  // A dialog may still be open at this point; it is answered so that it can't block the next part.
  if (dialog.value) answerDialog(0);

  cleanup();
  startApp('car-wash-order-list');
  // Read before paying, since the check below compares the difference of 78 and no fixed balance.
  const before = calculateBalance(getDemoUser('owner'), 'wallet').toNumber();
  await user.click((await screen.findAllByText('去支付'))[0]!);
  await tapOnScreen(user, '钱包', '立即支付');
  await enterPassword();
  await screen.findByText('支付成功!');
  await waitForRequests();
  expect(calculateBalance(getDemoUser('owner'), 'wallet').toNumber()).toBe(before - 78);

  // The server made the number during the test, so it is taken from the last payment request.
  const { orderNum } = Object.fromEntries(getRequests('checkOrder').at(-1)!);
  // The company accepts, starts and finishes the wash in this order; the review below comes after
  // the last step.
  for (const label of ['接单', '开始洗车', '完成并上传照片'])
    expect(pressCaseButton({ kind: '上门洗车', id: orderNum!, label })).toBe('');
  cleanup();
  startApp('car-wash-order-info', { data: { orderNum } });
  // Submitting without a rating is refused, so the single addComment request below comes from the
  // second attempt.
  await tapOnScreen(user, '去评价', '提交评价', '请选择评分');
  // Index 3 is the fourth choice, which is sent as a score of 4.
  await user.click((await screen.findAllByRole('radio')).at(3)!);
  await tapOnScreen(user, '提交评价');
  await screen.findByText('评价成功');
  expect(getRequests('addComment')).toHaveLength(1);
  expect(getRequests('addComment')[0]!.get('sorce')).toBe('4');
  await tapOnScreen(user, '删除订单');
  await answerDialogContaining('确认删除该服务订单？');
  await screen.findByText('订单已删除');
});

test('a wallet that is too small for a wash is not offered, whichever spelling the server uses', async () => {
  // The reply has the field in two spellings. This leaves just isPay, with NO, so a page that
  // reads ispay alone would miss the refusal.
  replaceInResponses('Money/walletMoney', /"ispay":"\w+","isPay":"\w+"/g, '"isPay":"NO"');
  startApp('car-wash-paymoney', { data: { orderNum: 'XC20268800', winName: 'root', frameName: '' } });
  await waitForText('余额不足');
});

test('cancelling a paid wash order informs the user of the refund', async () => {
  const user = startApp('car-wash-order-info', { data: { orderNum: 'XC20268799' } });
  await tapOnScreen(user, '取消订单');
  await answerDialogContaining('确定取消这个订单吗？');
  await screen.findByText('订单已取消，费用已原路退回');
});

test('a wash order shows as cancelled although the reply to the cancellation is lost', async () => {
  const user = startApp('car-wash-order-info', { data: { orderNum: 'XC20268799' } });
  // The cancellation is carried out but its reply doesn't arrive, so the status shown below can't
  // come from that reply.
  setServerFailure({ kind: 'lost', path: 'cancelOrder' });
  await tapOnScreen(user, '取消订单');
  await answerDialogContaining('确定取消这个订单吗？');
  await screen.findByText('已取消');
  expect(screen.queryByText('取消订单')).toBeNull();
});

test('a wash order that the company stops while it is open says why', async () => {
  const orderNum = 'XC20268799';
  startApp('car-wash-order-info', { data: { orderNum } });
  await screen.findByText('取消订单');
  // The company's step happens while the page is open, and the typed text is the reason that the
  // user must see.
  pressCaseButton({ kind: '上门洗车', id: orderNum, label: '终止订单', typed: '连续暴雨' });
  // Loads the order again without reopening the page, so the reason has to appear in the open
  // window.
  refreshPaths(['Order/orderInfo']);
  await screen.findByText('终止原因：连续暴雨');
});

test('the user finds his wash orders from the services and from the result of a payment', async () => {
  let user = startApp('car-wash-server-list');
  await tapOnScreen(user, '查看订单', '去支付');
  await screen.findByText('应付金额：');
  cleanup();
  user = startApp('car-wash-paymoney');
  await tapOnScreen(user, '钱包', '立即支付');
  await enterPassword();
  await tapOnScreen(user, '查看订单');
  await screen.findAllByText('已付款');
  // The list opens on top of the payment result instead of replacing it.
  expect(joinWindowNames()).toMatch(/ payok carWashOrderList$/);
});

test("an expired wash order can't be paid, and the order list reloads only once", async () => {
  const user = startApp('car-wash-paymoney');
  const button = await screen.findByRole('button', { name: '立即支付' });
  // Counts first pages only: a reload begins with page 1, while scrolling asks for later pages and
  // must not count.
  const countListRequests = () => getRequests('OrderList').filter(fields => fields.get('page') === '1').length;
  // Three minutes ahead, computed before Date.now is replaced. The mock then returns this fixed
  // moment while the timers keep running, so the page's countdown finds the time used up.
  const later = Date.now() + 3 * 60_000;
  vi.spyOn(Date, 'now').mockImplementation(() => later);
  await vi.waitFor(() => expect(button.className).toContain('default'));
  // The button still reacts after expiry, but with a message and without a checkOrder request.
  await user.click(button);
  await screen.findByText('支付时间过期,支付失效');
  expect(getRequests('checkOrder')).toEqual([]);
  cleanup();

  // The real time must be back before the list opens, or the order would not start with time left
  // to pay.
  vi.mocked(Date.now).mockRestore();
  startApp('car-wash-order-list');
  await screen.findByText('去支付');
  await waitForRequests();
  const before = countListRequests();
  vi.spyOn(Date, 'now').mockImplementation(() => later);
  await vi.waitFor(() => expect(countListRequests()).toBe(before + 1));
  await waitForRequests();
  expect(screen.queryByText('去支付')).toBeNull();
  // Checked again after the requests have settled, to catch a second reload that the first check
  // would miss.
  expect(countListRequests()).toBe(before + 1);
});

test('no loader covers the review form when an order in the list below expires', async () => {
  const user = startApp('car-wash-order-list');
  await tapOnScreen(user, '评价');
  await screen.findByText('提交评价');
  // The first loading must be over before the setter is watched, as its own loader would be
  // counted too.
  await waitForRequests();
  const before = getRequests('OrderList').length;
  const later = Date.now() + 10 * 60_000;
  // Watching the setter catches a loader that shows for just a moment, which a look at the final
  // value would miss.
  const loader = vi.spyOn(progress, 'shown', 'set');
  vi.spyOn(Date, 'now').mockImplementation(() => later);
  await vi.waitFor(() => expect(getRequests('OrderList').length).toBeGreaterThan(before));
  await vi.waitFor(() => expect(screen.queryByText('去支付')).toBeNull());
  expect(loader).not.toHaveBeenCalledWith(true);
});

test('a paid wash order still shows the time when it was placed', async () => {
  const user = startApp('car-wash-paymoney');
  // Finds the cell that holds the title and returns the value in it.
  const timeBeside = (title: string) =>
    screen.getByText(title).closest('.van-cell')!.querySelector('.van-cell__value')!.textContent;
  await screen.findByText('下单时间');
  const orderTime = timeBeside('下单时间');
  await tapOnScreen(user, '钱包', '立即支付');
  await enterPassword();
  await screen.findByText('支付成功!');
  // The result page writes the title with a colon, so this can't match the cell of the payment
  // page.
  expect(timeBeside('下单时间：')).toBe(orderTime);
});

test('a wash order that ran out unpaid names no payment', async () => {
  startApp('car-wash-order-qx', { data: { orderNum: 'XC20268800' } });
  // Waits for the loaded order first, since on an empty page the titles would be missing anyway.
  await screen.findByText('原价：');
  for (const title of ['付款方式：', '实付金额：']) expect(screen.queryByText(title)).toBeNull();
});

test('a wash location without service is refused, and an empty search keeps the current place', async () => {
  const user = startApp('win-wash-location');
  await screen.findByPlaceholderText('请输入要搜索的位置');
  await waitForRequests();
  // In another city.
  await fireEvent.update(screen.getByPlaceholderText('请输入要搜索的位置'), '洪崖洞');
  // A search without results puts the address of the current place back into the field.
  await tapOnScreen(user, '未找到此位置');
  await vi.waitFor(() =>
    expect((screen.getByPlaceholderText('请输入要搜索的位置') as HTMLInputElement).value).toContain('天府大道'),
  );
  // Plays the part of the map page and moves the choice to a city without service.
  sendEvent('detailAddr', { detailAddr: '1号楼', chosenAddr: '上海市黄浦区', lon: 121.47, lat: 31.23 });
  // The service has nothing to say to the wish for a notice.
  answerWith('isNotice', null);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await tapOnScreen(user, '确定');
  await answerDialogContaining('当前区域尚未开通服务');
  await vi.waitFor(() => expect(getRequests('isNotice')).toHaveLength(1));
  await waitForRequests();
  // The empty reply to isNotice must not surface as an error, and the window stays open for
  // another choice.
  expect(toast.value).toBeUndefined();
  expect(joinWindowNames()).toBe('root washCarLocation');
});

// Each row has a name for the title and a function that brings about the failure.
test.each([
  [
    'a position',
    () => {
      phone.position = 'none';
    },
  ],
  ['an answer from the map', () => setServerFailure({ kind: 'unable', path: 'regeo' })],
])('without %s, the wash list has the city of the last visit, in which the wash is booked', async (_, fail) => {
  // Must come before startApp, because the page looks for the position as it opens.
  fail();
  store.set('cityCode', '500103');
  store.set('cityName', '重庆市');
  startApp('car-wash-server-list');
  await screen.findByText('外观标准洗车');
  await screen.findByText('重庆市');
  // Looks through the values, so the check holds whatever the field with the city code is called.
  expect([...getRequests('service_list')[0]!.values()]).toContain('500103');
});

test('without a position, the wash list uses the default city and the user searches for a place', async () => {
  phone.position = 'none';
  const user = startApp('car-wash-server-list');
  await screen.findByText('外观标准洗车');
  // Nothing is stored yet, so getWashCity falls back to Chengdu.
  await screen.findByText('成都市');
  cleanup();
  startApp('win-wash-location');
  const field = await screen.findByPlaceholderText<HTMLInputElement>('请输入要搜索的位置');
  await waitForRequests();
  expect(field.value).toBe('');
  await fireEvent.update(field, '环球中心');
  await tapOnScreen(user, '环球中心');
  await vi.waitFor(() => expect(field.value).toContain('天府大道'));
  await user.type(screen.getByPlaceholderText('请输入车辆所在位置'), 'B区036');
  await user.click(screen.getAllByText('确定').at(-1)!);
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root'));
});

test("a search for a wash location that gets no response isn't reported as finding nothing", async () => {
  startApp('win-wash-location');
  const field = await screen.findByPlaceholderText('请输入要搜索的位置');
  await waitForRequests();
  setServerFailure({ kind: 'silent', path: 'place/text' });
  await fireEvent.update(field, '环球中心');
  await screen.findByText('网络故障,请稍后再试。');
  // The network message alone isn't enough: a missing answer must not also read as an empty
  // result.
  expect(screen.queryByText('未找到此位置')).toBeNull();
});

test('a wash location that is typed but not selected from the results is refused', async () => {
  const user = startApp('win-wash-location');
  const field = await screen.findByPlaceholderText<HTMLInputElement>('请输入要搜索的位置');
  await vi.waitFor(() => expect(field.value).toContain('天府大道'));
  await fireEvent.update(field, '环球中心');
  await fireEvent.update(screen.getByPlaceholderText('请输入车辆所在位置'), 'B区036');
  await user.click(screen.getAllByText('确定')[0]!);
  await screen.findByText('请在搜索结果中选择车辆位置');
  await screen.findByText('环球中心');
  // Clearing the field removes the old results, so the choice below comes from a new search.
  await fireEvent.update(field, '');
  await vi.waitFor(() => expect(screen.queryByText('环球中心')).toBeNull());
  await fireEvent.update(field, '环球中心');
  await tapOnScreen(user, '环球中心');
  await vi.waitFor(() => expect(field.value).toContain('天府大道'));
  await fireEvent.update(screen.getByPlaceholderText('请输入车辆所在位置'), 'B区036');
  await user.click(screen.getAllByText('确定')[0]!);
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root'));
});

test('the wash order list shows times in any format and stops loading after the last page', async () => {
  // Filled from each reply and compared at the end with the highest page requested.
  let pages = 0;
  editResponses('Order/OrderList', ({ order, totalPage }) => {
    pages = Number(totalPage);
    const row = order.list.find(({ isPay, status }) => isPay === 'YES' && status === 'WASHING');
    // Three formats in one row: the first loses its year and seconds, the second stays as it is,
    // and the third loses its seconds.
    if (row) Object.assign(row, { payTime: '2026-05-20 10:30:12', reciveTime: '05-20 10:41', washingTime: '11:02:09' });
  });
  startApp('car-wash-order-list');
  for (const time of ['05-20 10:30', '05-20 10:41', '11:02']) await screen.findAllByText(time);
  await screen.findByText('已经到底了，没有更多数据');
  // Equal to the page count, so the list reached the last page and asked for none after it.
  expect(Math.max(...getRequests('OrderList').map(fields => Number(fields.get('page'))))).toBe(pages);
});

test('a wash time is booked for the chosen day even if an earlier day has no times', async () => {
  // One entry per day: today has no list, tomorrow has an empty slot before 10点, and the third day
  // has 16点. If the empty day were dropped, tomorrow would get 16点.
  answerWith('order_time', [null, [null, { time: '10点', status: 'YES' }], [{ time: '16点', status: 'YES' }]]);
  const user = startApp('car-wash-yuyue');
  await screen.findByText('请填写车辆位置');
  sendEvent('getAddr', { chosenAddr: '天府大道北段1700号', lon: 104.06, lat: 30.57 });
  await tapOnScreen(user, '预约时间', '明天');
  // Each day has its own button, so index 1 is tomorrow's. No hour is tapped: the first usable one
  // is already chosen.
  await user.click((await screen.findAllByText('确定时间'))[1]!);
  // 86,400,000 ms are one day, and the Swedish locale writes the date as year-month-day, as the
  // booking page does.
  const tomorrow = new Date(Date.now() + 86_400_000).toLocaleDateString('sv');
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root washCarYuyue'));
  await waitForText(`${tomorrow} 10:00:00`);
});

test('a wash time is kept for the same place only', async () => {
  startApp('car-wash-yuyue');
  const place = { chosenAddr: '天府大道北段1700号', lon: 104.06, lat: 30.57 };
  await screen.findByText('请填写车辆位置');
  sendEvent('getAddr', place);
  callPage('washCarYuyue', 'washCarYuyue', 'setTime', '2026-12-28', '9:00:00');
  // The text differs but the coordinates are the same, so the chosen time stays. The next place
  // has other coordinates and clears it.
  sendEvent('getAddr', { ...place, chosenAddr: '天府大道北段1700号B区' });
  await waitForText('2026-12-28 9:00:00');
  sendEvent('getAddr', { chosenAddr: '春熙路1号', lon: 104.08, lat: 30.66 });
  await waitForText('请填写预约时间');
});

test("a place name that already ends the address isn't added again", async () => {
  // Adds the place name to the end of the address in the map's reply, just before the next field.
  replaceInResponses('geocode/regeo', '","addressComponent', '环球中心","addressComponent');
  const user = startApp('win-wash-location');
  const field = await screen.findByPlaceholderText<HTMLInputElement>('请输入要搜索的位置');
  await waitForRequests();
  await fireEvent.update(field, '环球中心');
  await user.click(await screen.findByText('环球中心'));
  // The name must follow 号 directly, so an address that ends with it twice fails.
  await vi.waitFor(() => expect(field.value).toMatch(/天府大道.*号环球中心$/));
});

test('the time picker for a wash leaves out days without a date', async () => {
  // The entries without a label and date make no tab, so one of three remains, shown as 1-08.
  answerWith('order_day', [{}, ['明天', '2027-01-08'], {}]);
  startApp('win-wash-time');
  await screen.findByText('1-08');
  await screen.findByText('2027-01-08');
  expect(screen.getAllByRole('tab')).toHaveLength(1);
});

test('the hours of a wash follow the days after a night, and a newly booked hour changes no choice', async () => {
  // Months count from 0, so this is 8 May 2026 at 9:30.
  vi.setSystemTime(new Date(2026, 4, 8, 9, 30));
  const user = startApp('win-wash-time');
  await tapOnScreen(user, '明天');
  // Finds the day by the date in its footer and searches inside it, because other days list the
  // same hours.
  const getShownHours = () => within(screen.getByText('2026-05-09', { selector: '.footer b' }).closest('.day')!);
  await user.click(await vi.waitFor(() => getShownHours().getByText('12点')));
  replaceInResponses('order_time', /"9点","status":"\w+"/g, '"9点","status":"NO"');
  refreshPaths(['Service/order_time']);
  await waitForRequests();
  // 9点 has become full, but the choice of 12点 in the same day stays.
  expect(getShownHours().getByText('12:00:00')).toBeTruthy();

  // The night has passed: what was tomorrow is now today, so the selection has to follow the date
  // and not the tab's position.
  vi.setSystemTime(new Date(2026, 4, 9, 8, 0));
  refreshPaths(['Service/order_day']);
  await vi.waitFor(() => expect(screen.getByRole('tab', { selected: true }).textContent).toBe('今天5-09'));
  await vi.waitFor(() => expect(getShownHours().getByText('11:00:00')).toBeTruthy());
  await tapOnScreen(user, '明天');
  await screen.findByText('2026-05-10', { selector: '.footer b' });
});
