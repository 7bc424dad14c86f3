/*
 * Plays the purchase of city shares from the choice of a city to the paid order, once as initiator
 * and once as shareholder, and the retries after refused requests. Each test drives the screens by
 * their visible texts. The purchases finally check the shared city data, which a payment changes,
 * so a test that buys shares can affect later ones that use the same city.
 */
import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { closeWin } from '@/engine/windows';
import { shareCities } from '../../../../standin/city-shares';
import { setServerFailure } from '../../../../standin/failure';
import { bills } from '../../../../standin/money';
import {
  pressDialogButton,
  answerDialogContaining,
  drawStroke,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  getTopWindowQueries,
} from '../../../../tests/actions';
import { startApp } from '../../../../tests/start-app';

/**
 * Starts on the payment page with a valid identity number and ends there with a signed contract.
 */
async function signContract(user: ReturnType<typeof startApp>) {
  await tap(user, '电子合同：', '立即签名');
  await drawStroke();
  await tap(user, '确定');
  // Both the signature window and the contract below it have a button 确定. Without this wait the
  // second tap could hit the first window again.
  await vi.waitFor(() => expect(joinWindowNames()).not.toContain('signname'));
  await tap(user, '确定');
  await waitForText('查看');
}

test('an initiator buys city shares in blocks of three, and pays after a cancelled payment', async () => {
  const user = startApp('City-sponsor-index', { as: 'partner' });
  await tap(user, '城市发起人');
  // The button becomes usable before a city is chosen, which is why the next tap can bring up the
  // dialog about the missing city.
  await vi.waitFor(() =>
    expect(getTopWindowQueries().getByRole<HTMLButtonElement>('button', { name: '立即加入' }).disabled).toBe(false),
  );
  await tap(user, '立即加入');
  expect(await pressDialogButton()).toBe('未选择城市');
  await tap(user, '请选择城市:');
  expect((await waitForText('成都市')).closest('button')!.disabled).toBe(true);
  await tap(user, '德阳市', '确定');
  await waitForText('城市级别:三级');
  // Looks the buttons up anew for each click, so a redrawn stepper does no harm.
  const plusButtons = () => document.querySelectorAll('.van-stepper__plus');
  for (let times = 0; times < 3; times++) await user.click([...plusButtons()].at(-1)!);
  await tap(user, '立即加入');
  await waitForText('待支付：');
  expect(getTopWindowQueries().getAllByText('¥198000')).toHaveLength(2);
  // Each click takes away one block of three shares: 198000 - 2 × 66000 leaves 66000, the amount
  // that the payment dialog must show.
  await user.click([...document.querySelectorAll('.van-stepper__minus')].at(-1)!);
  await user.click([...document.querySelectorAll('.van-stepper__minus')].at(-1)!);

  await waitForText(/^苏晴/);
  // The page reports one problem at a time, in this order: number missing, number invalid,
  // contract unsigned, area missing. Each step below mends just the one reported before.
  await tap(user, '支付');
  await expectToast('请填写身份证号');
  await user.type(getTopWindowQueries().getByPlaceholderText('请输入身份证号'), '123');
  // An invalid number blocks the contract as well as the payment.
  for (const button of ['支付', '电子合同：']) {
    await tap(user, button);
    await expectToast('请输入正确的身份证号');
  }
  await user.clear(getTopWindowQueries().getByPlaceholderText('请输入身份证号'));
  await user.type(getTopWindowQueries().getByPlaceholderText('请输入身份证号'), '510106199004126021');
  await tap(user, '支付');
  await expectToast('合同未签名');
  await signContract(user);
  await tap(user, '支付');
  await expectToast('请填写分润区域');
  await tap(user, '分润区域：', '旌阳区', '确定');
  await waitForText('旌阳区');

  const pay = async () => {
    await user.click(getTopWindowQueries().getByRole('button', { name: '支付' }));
    expect(await pressDialogButton()).toBe('订单支付金额：66000元\n');
  };
  await tap(user, '微信');
  await pay();
  await user.click(await screen.findByRole('button', { name: '取消' }));
  expect(await pressDialogButton()).toBe('支付失败');
  // Counts over all bills in the shared data, so nothing may have been paid before this point.
  expect(bills.filter(({ isPaid }) => isPaid)).toHaveLength(0);
  await tap(user, '支付宝');
  await pay();
  await user.click(await screen.findByRole('button', { name: '确认付款' }));
  await waitForText(/已成为Mirelo养车德阳市地区城市发起人/);
  // Three shares were bought and 6 are left.
  expect(shareCities.find(({ city_name }) => city_name === '德阳市')).toMatchObject({
    fen_num: 6,
    is_have_initiator: 'YES',
  });
});

test('prices, cities and districts can be loaded again after a refused request', async () => {
  const user = startApp('City-sponsor-index', { as: 'partner' });
  // `path` matches a part of the request's path. After two refusals requests succeed again, so the
  // retries below get their data.
  setServerFailure({ kind: 'refused', path: 'Declaration/', times: 2 });
  await tap(user, '城市股东', /点击重试/);
  await vi.waitFor(() =>
    expect(getTopWindowQueries().getByRole<HTMLButtonElement>('button', { name: '立即加入' }).disabled).toBe(false),
  );
  await tap(user, '请选择城市:', /点击重试/, '绵阳市', '确定');
  // Set only now, so that the price and city steps above meet just the first failure.
  setServerFailure({ kind: 'refused', path: 'get_area', times: 2 });
  await tap(user, '立即加入', '分润区域：', /点击重试/, '涪城区', '确定');
  await waitForText('涪城区');
});

test('a shareholder can buy the last share of a city only after signing the contract', async () => {
  const user = startApp('City-sponsor-index', { as: 'partner' });
  await tap(user, '城市股东', '请选择城市:');
  expect((await waitForText('泸州市')).closest('button')!.disabled).toBe(true);
  await tap(user, '绵阳市', '确定');
  await user.click([...document.querySelectorAll('.van-stepper__plus')].at(-1)!);
  await vi.waitFor(() =>
    expect(getTopWindowQueries().getByRole<HTMLButtonElement>('button', { name: '立即加入' }).disabled).toBe(false),
  );
  await tap(user, '立即加入');
  await waitForText(/^苏晴/);
  expect(getTopWindowQueries().getAllByText('¥22000')).toHaveLength(2);
  await user.type(getTopWindowQueries().getByPlaceholderText('请输入身份证号'), '510106199004126021');
  await tap(user, '电子合同：');
  await waitForText(/出资人民币贰万贰千元整，认购绵阳市（二线城市）经销业务份额1份/);
  // Closing the contract without confirming must leave it unsigned, and the payment must still be
  // refused.
  closeWin('oa-holder-contract');
  await waitForText('未签署');
  await tap(user, '支付');
  await expectToast('合同未签名');
  await signContract(user);
  await tap(user, '电子合同：');
  // The image's address stands for the drawn signature. Waiting for it to differ from the earlier
  // one shows that the new drawing has replaced the old.
  const findSignature = () => vi.waitFor(() => getTopWindowQueries().getByAltText<HTMLImageElement>('乙方签名').src);
  const slippedSignature = await findSignature();
  await tap(user, '重新签名');
  await drawStroke();
  await tap(user, '确定');
  await vi.waitFor(async () => expect(await findSignature()).not.toBe(slippedSignature));
  await tap(user, '确定');
  await vi.waitFor(() => expect(joinWindowNames()).not.toContain('oa-holder-contract'));
  // Deletes the last digit and types the same one again. The number ends up unchanged, yet the
  // edit alone must void the signature, because the number is part of the contract.
  await user.type(getTopWindowQueries().getByPlaceholderText('请输入身份证号'), '{backspace}1');
  await expectToast('合同内容已变，请重新签名');
  await signContract(user);
  // Only the first order is refused. The second tap on 支付 must work without filling in anything
  // again.
  setServerFailure({ kind: 'refused', path: 'create_order', times: 1 });
  await tap(user, '分润区域：', '涪城区', '确定', '支付');
  await pressDialogButton();
  await answerDialogContaining('服务器繁忙');
  await tap(user, '支付');
  expect(await pressDialogButton()).toBe('订单支付金额：22000元\n');
  await user.click(await screen.findByRole('button', { name: '确认付款' }));
  await waitForText(/已成为Mirelo养车绵阳市地区城市股东/);
  // One share was bought and none is left, so no later test here could buy another in this city.
  expect(shareCities.find(({ city_name }) => city_name === '绵阳市')).toMatchObject({ fen_num: 0 });
});
