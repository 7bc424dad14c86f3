import type { UserEvent } from '@testing-library/user-event';
import { cleanup, fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { answerDialog, dialog } from '@/engine/dialogs';
import type { PageName } from '@/engine/windows';
import { type Example, exampleOf } from '@/screens/examples';
import { failNow } from '../../../../standin/failure';
import { bills } from '../../../../standin/money';
import { answer, enterPassword, names, tap, top } from '../../../../tests/hand';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';

/** A label to tap, fields to fill, or what else is done. The last tap pays. */
type Step = string | RegExp | Record<string, string> | ((user: UserEvent) => unknown);
type Try = [page: PageName, example: Example, ...steps: Step[]];

async function go(user: UserEvent, steps: Step[]) {
  for (const step of steps) {
    await quiet();
    if (typeof step === 'function') await step(user);
    else if (typeof step === 'string' || step instanceof RegExp) await tap(user, step);
    else for (const [hint, text] of Object.entries(step)) await fireEvent.update(await top().findByPlaceholderText(hint), text);
  }
}

/** Agrees to all that is asked on the way to the money, up to what the app says of a payment that may have gone through. */
async function pay(ending: '没有返回结果' | '确认付款') {
  for (;;) {
    const field = await vi.waitFor(() => dialog.value ? undefined : screen.getByLabelText('支付密码'));
    if (field) {
      failNow(ending === '没有返回结果' ? { kind: 'silent', path: 'orderZovaPay' } : undefined);
      await enterPassword();
      await vi.waitUntil(() => dialog.value ?? !document.contains(field));
      failNow();
      if (ending === '确认付款') return undefined;
    } else {
      const { kind, text, buttons } = dialog.value!;
      if (text?.includes('可能已经付款')) return text;
      answerDialog(kind === 'partner' ? buttons.indexOf(ending) : 0);
      if (kind === 'partner' && ending === '确认付款') return undefined;
    }
  }
}

async function sign(user: UserEvent) {
  const canvas = await vi.waitUntil(() => document.querySelector('canvas'));
  await fireEvent.pointerDown(canvas, { pointerId: 1, buttons: 1, clientX: 20, clientY: 20 });
  await fireEvent.pointerUp(window, { pointerId: 1, clientX: 90, clientY: 60 });
  await tap(user, '确定');
  await vi.waitFor(() => expect(document.querySelector('canvas')).toBeNull());
}
const share = (area: string): Step[] => [{ 请输入身份证号: '510106199004126021' }, '电子合同：', '立即签名', sign, '确定', '分润区域：', area, '确定', '支付'];
const region: Step[] = ['申请地区', '四川省', '成都市', '武侯区', '确定', '支付'];
const member = exampleOf('user-mb-pay-order').more!.identity!;
const buyer = { 请输入真实姓名: '周小满', 请输入身份证号: '51010419950101122X' };
const violation = { data: { ...exampleOf('car-add-info').data as object, records: ['WZ-2'], wzList: { 0: { SecondaryUniqueCode: 'WZ-2' } } } };
const inspection = exampleOf('car-year-order').more!.onLine!;
/** The newest of a list stands first. */
const newest = (label: string) => async (user: UserEvent) => user.click((await screen.findAllByText(label))[0]!);
const agree = (button: number) => async () => { await answer(button); };
const card = { 油卡卡号: '9130010020268866', 姓名: '林知夏', 联系电话号码: '13800000001' };
const another = '上一笔订单', same = '这笔订单';

test.each<[what: string, question: string, first: Try, second: Try]>([
  ['goods, with a coupon and then with a remark', another, ['shop-order-comfirm', {}, '优惠券', /^¥/, '确定', '支付宝', /去结算/], ['shop-order-comfirm', {}, { 请输入备注留言: '周末送' }, '支付宝', /去结算/]],
  ['a package, with a coupon and then without', another, ['life-for-pay', {}, /张优惠卷/, '商家现金券', '立即支付'], ['life-for-pay', {}, '立即支付']],
  ['a renewal, from the policy and from the offer', another, ['bx-run', {}, '车险续保', '90天', '确定', '支付'], ['bx-xu-bao', {}, '90天', '确定', '支付']],
  ['insurance for a car, and then with more', another, ['bx-bj-info', {}, '商业险全年购', '立即投保', '立即投保', agree(1), sign, '支付'], ['bx-bj-info', {}, '商业险全年购', '购买交强险车船税', '立即投保', agree(0), '立即投保', agree(1), sign, '支付']],
  ['money for the wallet, written in two ways', another, ['user-cash-recharge', {}, { 请输入5000以内的整数: '9.9' }, '立即充值'], ['user-cash-recharge', {}, { 请输入5000以内的整数: '9.90' }, '立即充值']],
  ['red packets', another, ['user-gold-bamboo', {}, '立即购买'], ['user-gold-bamboo', {}, '微信', '立即购买']],
  ['a membership, with another remark', another, ['user-mb-pay-order', member, buyer, '支付宝', '支付'], ['user-mb-pay-order', member, buyer, { 请输入备注留言: '谢谢' }, '支付宝', '支付']],
  ['a bargain, with a remark', another, ['hd-kanjia-order', {}, '支付宝', /去结算/], ['hd-kanjia-order', {}, { 请输入备注留言: '周末送' }, '支付宝', /去结算/]],
  ['money for a car in the plan, chosen and then typed', another, ['srb-pay-meony', {}, '支付宝', '充值(9.9元)'], ['srb-pay-meony', {}, { '最少9.9元': '9.90' }, '支付宝', '充值(9.90元)']],
  ['the own share of a claim', another, ['srb-mutual-online-payment', {}, '支付'], ['srb-mutual-online-payment', {}, '支付宝', '支付']],
  ['a region', another, ['yysqx', {}, ...region], ['yysqx', {}, ...region]],
  ['shares of a city, with a signature and a district of its own each', another, ['City-sponsor-pay', {}, ...share('旌阳区')], ['City-sponsor-pay', {}, ...share('罗江区')]],
  ['the deposit of a warrior', another, ['oa-pay', {}, '支付宝', '确定'], ['oa-pay', {}, '微信', '确定']],
  ['a partnership, in another city', another, ['oa-partner-pay', {}, '确定'], ['oa-partner-pay', {}, '常驻城市：', '绵阳市', '确定']],
  ['a wash that is booked', same, ['car-wash-paymoney', {}, '立即支付'], ['car-wash-order-list', {}, '去支付', '支付宝', '立即支付']],
  ['paint, with a coupon and then without', another, ['Car-paint-pay', {}, '优惠券', /喷漆抵扣券/, '确定', '支付宝', /立即支付/], ['Car-paint-pay', {}, '支付宝', /立即支付/]],
  ['paint, from the orders', same, ['Car-paint-pay', {}, '支付宝', /立即支付/], ['Car-paint-order', {}, newest('未支付'), '立即支付', '支付宝', '立即支付']],
  ['years for a dashcam', another, ['vtl-Recharge-shebei', {}, '支付宝', '支付'], ['vtl-Recharge-shebei', {}, '730.00元', '支付宝', '支付']],
  ['a fuel card, on two pages', another, ['index-frame5', {}, card, '立即充值'], ['car-oil', {}, '200元', '提交信息', '支付']],
  ['a phone, with another name', another, ['index-frame5', {}, '话费充值', { 姓名: '林知夏', 联系电话号码: '13800000001' }, '立即充值'], ['index-frame5', {}, '话费充值', { 姓名: '林', 联系电话号码: '13800000001' }, '立即充值']],
  ['road rescue', another, ['user-resque-pay', {}, '支付宝', '确定'], ['user-resque-pay', {}, '微信', '确定']],
  ['an inspection, from the orders', same, ['car-year-order', inspection, '请选择收寄地址', /林知夏/, { 请输入车辆登记地区: '渝中区' }, '支付'], ['user-my-order', {}, newest('去支付'), '支付宝', '立即支付']],
  ['violations', another, ['car-add-info', violation, { 请输入联系电话: '13800000001', 请输入身份证号: '510104199203151220' }, '确定', '立即支付'], ['car-add-info', violation, { 请输入联系电话: '13800000009', 请输入身份证号: '510104199203151220' }, '确定', '立即支付']],
  ['data for a device', another, ['flow-recharge', {}, '立即支付'], ['flow-recharge', {}, '立即支付']],
])('after a payment without a known end, this is asked about before it is paid again: %s', async (_, question, first, second) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await go(startApp(first[0], first[1]), first.slice(2) as Step[]);
  expect(await pay('没有返回结果')).toContain('请先查看');
  answerDialog(0);
  await quiet();
  cleanup();

  const [page, example, ...steps] = second;
  const user = startApp(page, example);
  await go(user, steps);
  const before = JSON.stringify(bills);
  expect(await pay('确认付款')).toContain(question);
  answerDialog(1);
  await quiet();
  expect(JSON.stringify(bills)).toBe(before);
  await go(user, steps.slice(-1));
  expect(await pay('确认付款')).toContain(question);
  answerDialog(0);
  expect(await pay('确认付款')).toBeUndefined();
  await vi.waitFor(() => expect(bills.filter(({ paid }) => paid)).toHaveLength(1));
});

test('a recharge that turns out to be paid is told where the user looks for it, and closes nothing there', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await go(startApp('index-frame5'), [card, '立即充值']);
  failNow({ kind: 'lost', path: '/pay' });
  (await screen.findByRole('button', { name: '确认付款' })).click();
  expect(await answer()).toContain('可能已经付款');
  failNow();
  cleanup();
  startApp('user-my-order');
  const before = names();
  expect(await answer()).toBe('充值已经用支付宝支付成功。');
  await quiet();
  expect(names()).toBe(before);
});
