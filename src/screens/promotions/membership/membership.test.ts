import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { dialog } from '@/engine/dialogs';
import { md5 } from '@/engine/digest';
import { closeWinsAbove, openWin, windows } from '@/engine/windows';
import { setServerFailure } from '../../../../standin/failure';
import { addMembership, findMemberPackage } from '../../../../standin/membership';
import { bills } from '../../../../standin/money';
import { getDemoUser } from '../../../../standin/world';
import {
  answerDialogOfKind,
  answerDialogContaining,
  pressButton,
  tap,
  waitForRequests,
} from '../../../../tests/actions';
import { editResponses, getRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

/**
 * The last window in the list is the one on top.
 */
const getTopWindowName = () => windows.at(-1)!.name;
const getSentOrders = () => getRequests('Member/createOrder');

test('a new user joins from the "我的" tab, and pays once after a cancelled payment', async () => {
  const newcomer = getDemoUser('newcomer');
  const user = startApp('index-frame4', { as: 'newcomer' });
  await tap(user, '立即加入');
  await pressButton(user, '加入会员');
  await screen.findByText('请选择您的常驻城市');
  await tap(user, '请选择', '四川省', '成都市', '锦江区', '春熙路街道', '确定');
  await pressButton(user, '加入会员');
  await screen.findByText('请阅读并同意《Mirelo养车会员服务协议》');
  await tap(user, '已阅读并同意');
  await pressButton(user, '加入会员');

  await tap(user, '美车服务会员礼包');
  await vi.waitFor(() => expect(getTopWindowName()).toBe('userMbPayOrder'));
  await pressButton(user, '支付');
  // The message has the same wording as a text already on the page, so only the second match shows
  // that it has appeared.
  await vi.waitFor(() => expect(screen.getAllByText('请选择收货地址')).toHaveLength(2));
  // Changes to a package that asks for a name and an identity number instead of an address, which
  // is why the order below has an empty `addr`.
  await tap(user, '重新选择', '安心出行礼包');
  await screen.findByText('身份证号');
  await pressButton(user, '支付');
  await screen.findByText('升级会员需要填写真实身份信息');
  await user.type(screen.getByPlaceholderText('请输入真实姓名'), '周小满');
  // These are 17 characters, one too few. The X typed further down completes the 18, and until
  // then the payment is rejected.
  await user.type(screen.getByPlaceholderText('请输入身份证号'), '51010419950101122');
  await screen.findByText('余额 ¥0.00');
  await screen.findByText('余额不足');
  await pressButton(user, '支付');
  await answerDialogContaining('成为会员并支付金额：\n199元');
  await screen.findByText('身份证号不正确');
  await user.type(screen.getByPlaceholderText('请输入身份证号'), 'X');

  // The first round cancels in the payment app and the second pays. Each round sends an order of
  // its own, so the user must be able to try again after cancelling.
  for (const ending of ['取消', '确认付款']) {
    await pressButton(user, '支付');
    await answerDialogContaining('成为会员并支付金额：\n199元');
    await answerDialogOfKind('app', ending);
  }
  await tap(user, '前往会员中心');
  await screen.findByText('已购买会员:安心出行礼包');
  // Matching against a list also checks its length, so a second paid bill would fail the test.
  expect(bills.filter(({ isPaid }) => isPaid)).toMatchObject([{ user: newcomer.guid, amount: '199.00' }]);
  // Index 1 is the order of the second round, the one that was paid. The digest is made from the
  // GUID followed directly by 199, without decimals, while the bill says 199.00. The space at the
  // end of 'vipCity ' is part of the parameter's name.
  expect(Object.fromEntries(getSentOrders()[1]!)).toMatchObject({
    encryptData: md5(`${newcomer.guid}199`),
    'vipCity ': '四川省/成都市/锦江区/春熙路街道',
    cityCode: '5101',
    addr: '',
    payType: 'ALIPAY',
    name: '周小满',
    idCard: '51010419950101122X',
  });
  // Uncovers the tab where the purchase began, which must now lead to the member centre instead of
  // offering to join.
  closeWinsAbove('root');
  await user.click(await screen.findByText('会员中心', { selector: '.mine-member i' }));
  expect(getTopWindowName()).toBe('userMbCenter');
});

test('the member centre shows a new membership as pending until the server knows of it', async () => {
  // Fakes just the timeouts and the date, and lets them run on with real time. The waiting helpers
  // keep working, and the test can still skip ahead.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'], shouldAdvanceTime: true });
  const info = {
    meal_guid: 'meal-light',
    meal_name: '轻享会员',
    meal_price: '99',
    meal_imgpaths: '',
    vip_meal_info: '',
  };
  const user = startApp('user-mb-pay-order', {
    as: 'newcomer',
    data: { cityName: '成都市', cityCode: '510100', info },
  });
  // The payment succeeds, but the server learns of it only after a delay. This is the gap in which
  // the member centre must not claim that the user has no membership.
  setServerFailure({ kind: 'late' });
  await tap(user, '支付宝');
  await pressButton(user, '支付');
  await answerDialogContaining('成为会员并支付金额');
  await answerDialogOfKind('app', '确认付款');
  await tap(user, '前往会员中心');
  await screen.findByText('支付成功，会员正在开通，请稍候');
  expect(screen.queryByText('您还不是会员')).toBeNull();
  // Skips 20 seconds, enough for the page to ask again and find the membership.
  await vi.advanceTimersByTimeAsync(20_000);
  await screen.findByText('已购买会员:轻享会员');
  // Later tests wait in real time, so the fake clock must not stay in place.
  vi.useRealTimers();
});

test("a user who isn't a member yet can refresh the member centre", async () => {
  const user = startApp('user-mb-center', { as: 'newcomer' });
  await screen.findByText('您还不是会员');
  addMembership(getDemoUser('newcomer'), findMemberPackage('meal-light')!, '', '510100');
  await pressButton(user, '刷新');
  await screen.findByText('已购买会员:轻享会员');
});

test('a package with road rescue can be bought only after its terms are accepted', async () => {
  const info = {
    meal_guid: 'meal-service',
    meal_name: '车服务大礼包',
    meal_price: '298',
    meal_imgpaths: '',
    vip_meal_info: '',
    is_addr: 'NO',
  };
  const user = startApp('user-mb-pay-order', { data: { cityName: '成都市', cityCode: '510100', info } });
  await pressButton(user, '支付');
  await screen.findByText('请阅读并同意《非事故汽车全国道路救援服务条款》');
  await tap(user, '已阅读并同意');
  await pressButton(user, '支付');
  // The field for the payment password appears only once the checks before payment have been
  // passed.
  await screen.findByLabelText('支付密码');
});

test("the checkout of a package doesn't open over a page that the user has opened meanwhile", async () => {
  const user = startApp('user-mb-select-packages');
  await tap(user, '美车服务会员礼包');
  openWin({ name: 'services', page: 'index-frame0' });
  // The checkout opens with a delay after the choice. Nothing on the screen tells that it was
  // dropped, so the test has to wait until it would have opened.
  await new Promise(resolve => setTimeout(resolve, 600));
  expect(getTopWindowName()).toBe('services');
});

test('the packages of one city are not offered for another', async () => {
  const user = startApp('user-mb-select-packages');
  await screen.findByText('轻享会员');
  // Set after the first list has loaded, so that only the request for the other city is refused.
  // The old list must then disappear, because its packages belong to the former city.
  setServerFailure({ kind: 'refused', path: 'mealList' });
  await tap(user, '重新选择', '德阳市');
  await screen.findByText('加载失败，点击重试');
  expect(screen.queryByText('轻享会员')).toBeNull();
});

test('the details of each package show its pictures', async () => {
  const user = startApp('user-mb-gift');
  const getPictures = () => [...document.querySelectorAll<HTMLImageElement>('.pictures img')].map(({ src }) => src);
  await vi.waitFor(() => expect(getPictures()[0]).toContain('meal-car-1'));
  await tap(user, '轻享会员');
  // Compares the whole list, so a picture left over from the package shown before would fail the
  // test.
  await vi.waitFor(() => expect(getPictures()).toEqual([expect.stringContaining('meal-light-1')]));
});

test('a member without a package sees the member centre, too', async () => {
  editResponses('Member/memCenter', reply => Object.assign(reply, { meal_name: undefined }));
  startApp('user-mb-center');
  await screen.findByText('会员权益');
  expect(screen.queryByText(/已购买会员/)).toBeNull();
});

test('a member whose server sends no list of rights sees the member centre, with gifts that are to be shipped', async () => {
  // Covers a reply whose `mem_equity` isn't a list. Its first gift gets the status NO, which the
  // page shows as waiting to be shipped.
  editResponses('Member/memCenter', reply => {
    Object.assign(reply, { mem_equity: '' });
    Object.assign(reply.mem_item.list[0]!, { status: 'NO', shipping_code: '' });
  });
  startApp('user-mb-center');
  await screen.findByText('待发货');
  expect(screen.queryByText('会员权益')).toBeNull();
});

test('the wash package shows the figures of each city, and the checkout keeps the chosen city', async () => {
  const user = startApp('user-mb-298');
  await screen.findByText(/Dovrin服务会员1268个/);
  expect(screen.queryByText('该地区洗车服务待开通，会员礼包')).toBeNull();
  // One request gets no answer, so the retry further down succeeds. In between, the figure 1268 of
  // the former city must be gone.
  setServerFailure({ kind: 'silent', path: 'washService', times: 1 });
  await tap(user, '重新选择', '德阳市');
  await waitForRequests();
  expect(screen.queryByText(/1268个/)).toBeNull();
  await tap(user, '加载失败，点击重试');
  await screen.findByText(/Dovrin服务会员0个/);
  // The codes come as numbers.
  setServerFailure({ kind: 'retyped', path: 'App/city' });
  // The city codes arrive as numbers this time, yet the checkout must receive '510700' as a
  // string.
  await tap(user, '重新选择', '绵阳市');
  await screen.findByText('该地区洗车服务待开通，会员礼包');
  await pressButton(user, '确认选择该礼包');
  await vi.waitFor(() =>
    expect(windows.at(-1)).toMatchObject({
      name: 'userMbPayOrder',
      param: { data: { cityName: '绵阳市', cityCode: '510700', info: { is_addr: 'NO', is_car: 'YES' } } },
    }),
  );
});

test('a city that the page only assumes is confirmed before the wash package is bought for it', async () => {
  const user = startApp('user-mb-298');
  await pressButton(user, '确认选择该礼包');
  // Answer 1 declines, so the page stays open and the button can be pressed again. The default
  // answer below accepts and leads to the checkout.
  await answerDialogContaining('礼包将在成都使用', 1);
  await waitForRequests();
  await pressButton(user, '确认选择该礼包');
  await answerDialogContaining('礼包将在成都使用');
  // Compares the whole stack, which also shows that declining the first time opened no checkout.
  await vi.waitFor(() => expect(windows.map(({ name }) => name)).toEqual(['root', 'userMb298', 'userMbPayOrder']));
});

test('the details of the wash package keep the city that was chosen for the checkout', async () => {
  const info = {
    meal_guid: 'meal-service',
    meal_name: '美车服务',
    meal_price: '298',
    meal_imgpaths: '',
    vip_meal_info: '',
    is_addr: 'NO',
    is_car: 'YES',
  };
  const user = startApp('user-mb-pay-order', { data: { cityName: '重庆市', cityCode: '5001', info } });
  await tap(user, '查看详情');
  // 356 is the figure for 重庆, so the details have taken the city from the checkout instead of
  // assuming one.
  await screen.findByText(/Dovrin服务会员356个/);
  await pressButton(user, '确认选择该礼包');
  // The code must come back in the short form in which it was handed over, '5001'.
  await vi.waitFor(() =>
    expect(windows.at(-1)).toMatchObject({
      name: 'userMbPayOrder',
      param: { data: { cityName: '重庆市', cityCode: '5001' } },
    }),
  );
});

test('a member claims a coupon and can use each type of coupon', async () => {
  // Gives the first of the other services the type BY, so that the coupons on the page cover each
  // kind of use tried below.
  editResponses('Member/memCenter', ({ other_ser }) => {
    other_ser.list[0]!.type = 'BY';
  });
  const user = startApp('user-mb-center');
  await user.click((await screen.findAllByText('领取'))[0]!);
  await screen.findByText('领取成功');
  await vi.waitFor(() => expect(screen.getAllByText('领取')).toHaveLength(1));
  // Finds the button through the coupon's name, because the buttons share their labels and their
  // positions change after a claim.
  const use = async (name: string) => user.click(screen.getByText(name).closest('div')!.querySelector('button')!);
  await use('年审代办优惠');
  expect(getTopWindowName()).toBe('carCheckYear');
  await use('年审代办');
  await screen.findByText(/^请联系客服.*了解使用方法$/);
  await use('违章代缴立减');
  expect(getTopWindowName()).toBe('carIllegalIndex');
  await use('上门洗车券');
  // This coupon is used in another app, which the test closes by reporting that the use is
  // finished.
  await answerDialogOfKind('app', '使用完毕');
  await screen.findByText('跳转成功');
  await user.click(screen.getByText('查看物流'));
  expect(windows.at(-1)).toMatchObject({ name: 'userShopLogistics', param: { data: { logistName: '顺丰速运' } } });
});

test.each([
  ['meal-light', '/weixin/mb-share-index.php?share_code=880001&&mealGuid=meal-light'],
  ['meal-car', '/weixin/share_activity_399.php?share_code=880001'],
  ['7e06dec4ff0a179c5ed535d9e980dce2', '/weixin//mb-index-298.php?share_code=880001'],
])('the package %s is shared with a link to its own page', async (mealGuid, link) => {
  const user = startApp('user-mb-gift-share', { data: { mealGuid } });
  await tap(user, '邀请好友加入会员');
  await answerDialogOfKind('sheet', 1);
  await vi.waitUntil(() => dialog.value?.kind === 'app');
  expect(dialog.value!.text).toContain('分享到朋友圈');
  // Compares only the end, because the text of the dialog has more in front of the link.
  expect(dialog.value!.text!.endsWith(link)).toBe(true);
});
