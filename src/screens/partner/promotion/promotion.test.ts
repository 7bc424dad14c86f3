import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { setServerFailure } from '../../../../standin/failure';
import { getGrowth } from '../../../../standin/growth';
import { calculateBalance, bills } from '../../../../standin/money';
import { getOrCreateProfile } from '../../../../standin/profile';
import { signatures } from '../../../../standin/signatures';
import { getDemoUser } from '../../../../standin/world';
import {
  answerDialogContaining,
  pressDialogButton,
  drawStroke,
  enterPassword,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  getTopWindowQueries,
  waitForRequests,
} from '../../../../tests/actions';
import { editResponses } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

test('a new user becomes a partner after the identity check, the signature and one payment', async () => {
  const newcomer = getDemoUser('newcomer');
  // The newcomer takes over the owner's payment password, so that `enterPassword()` without an
  // argument works for this user too.
  newcomer.payPassword = getDemoUser('owner').payPassword;
  const user = startApp('oa-index', { as: 'newcomer' });
  // Nothing is filled in yet. The refusals come in a fixed order: city, agreement, then identity.
  await tap(user, '晋升合伙人', '确定晋升');
  await expectToast('请选择您的常驻城市');
  await tap(user, '请选择', '德阳市', '确定晋升');
  await expectToast('请阅读并同意《Mirelo养车技术服务协议》');
  setServerFailure({ kind: 'refused', path: 'userAuth' });
  await tap(user, '已阅读并同意', '确定晋升');
  await expectToast('服务器繁忙，请稍后再试');
  setServerFailure();
  await tap(user, '确定晋升');
  expect(await pressDialogButton()).toBe('您尚未实名，即将跳转实名页面');
  await vi.waitFor(() => expect(joinWindowNames()).toContain('userIdCard'));
  // Set directly instead of filling in the form. WAIT is enough to go on to the signature.
  getOrCreateProfile(newcomer).identity = { auth_status: 'WAIT', name: '周小满', card: '', img1: '', img2: '' };
  pressBack();

  await tap(user, '确定晋升', '签名区');
  await tap(user, '确定');
  await expectToast('请填写签名信息');
  await drawStroke();
  setServerFailure({ kind: 'silent', path: 'storage' });
  await tap(user, '确定');
  await answerDialogContaining('图片上传失败', 1);
  setServerFailure();
  // No new stroke is drawn: the signature must survive the failed upload.
  await tap(user, '确定');
  await vi.waitFor(() => expect(joinWindowNames()).toContain('obdPartnerPay'));
  await waitForText('德阳市');

  const confirm = async () => {
    const button = await waitForText('确定');
    // The button is there before it can be used, and a click while it is disabled would be lost.
    await vi.waitFor(() => expect(button.closest('button')!.disabled).toBe(false));
    await user.click(button);
  };
  await confirm();
  expect(await pressDialogButton()).toBe('您的余额不足,是否前往充值?');
  await user.type(await vi.waitFor(() => getTopWindowQueries().getByPlaceholderText('请输入5000以内的整数')), '400');
  await tap(user, '立即充值');
  await user.click(await screen.findByRole('button', { name: '确认付款' }));
  expect(await pressDialogButton()).toBe('充值成功');
  pressBack();

  await waitForText('余额 ¥400.00');
  await confirm();
  await enterPassword('654321');
  await screen.findByText('支付密码不正确');
  // A wrong password must not leave even an unpaid bill.
  expect(bills.filter(({ goodsCode }) => goodsCode === 'JSHHR')).toHaveLength(0);
  await enterPassword();
  await waitForText('支付成功!');
  expect(bills.filter(({ goodsCode, isPaid }) => goodsCode === 'JSHHR' && isPaid)).toHaveLength(1);
  // 400 yuan were paid in and 35 remain, so the rank cost 365.
  expect(calculateBalance(newcomer, 'wallet').toFixed(2)).toBe('35.00');
  await waitForText('+100');
  expect(getGrowth(newcomer)).toBe(100);
  expect(signatures[0]).toMatchObject({ user: newcomer.guid, cityName: '德阳市' });
  await waitForRequests();
  // The window just above the root, opened before the payment. It must show the new rank without
  // being reopened, hence the wait for requests.
  const centre = document.querySelectorAll('.window')[1]!;
  expect(centre.textContent).toContain('周小满合伙人');
  expect(centre.textContent).toContain('晋升勇士组');
});

test('the user can change the city before paying, and retry if the price fails to load', async () => {
  // Fails once only, so the retry succeeds without lifting the failure.
  setServerFailure({ kind: 'silent', path: 'My/zova', times: 1 });
  const user = startApp('oa-partner-pay');
  const retry = await waitForText('加载失败，点击重试');
  // Without a price there is nothing to confirm.
  expect((await waitForText('确定')).closest('button')!.disabled).toBe(true);
  await user.click(retry);
  await tap(user, '常驻城市：', '绵阳市', '确定');
  await enterPassword();
  await waitForText('支付成功!');
  expect(signatures[0]).toMatchObject({ user: 'user-owner', cityName: '绵阳市' });
});

test('a user without a verified identity is sent to the identity check after a 201 response', async () => {
  // Changes the reply in place; the page must treat this status like an unverified identity, not
  // as an error.
  editResponses('Partner/userAuth', reply =>
    Object.assign(reply, { status: 201, msg: '没有获取到实名信息', user_card_auth: undefined }),
  );
  const user = startApp('oa-promotion-partner', { as: 'newcomer' });
  await tap(user, '请选择', '德阳市', '已阅读并同意', '确定晋升');
  expect(await pressDialogButton()).toBe('您尚未实名，即将跳转实名页面');
  await vi.waitFor(() => expect(joinWindowNames()).toContain('userIdCard'));
});
