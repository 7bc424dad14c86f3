import { screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { openWin } from '@/engine/windows';
import { decide } from '../../../../standin/decisions';
import { failNow } from '../../../../standin/failure';
import { balance, bills } from '../../../../standin/money';
import { warriors } from '../../../../standin/warriors';
import { accountUser } from '../../../../standin/world';
import { changeAnswers, enterPassword, givePhoto, names, says, see, tap } from '../../../../tests/hand';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';

const warriorOf = (account: 'partner' | 'merchant') => warriors.find(({ user }) => user === accountUser(account).guid)!;

test.each([['钱包', undefined], ['支付宝', '确认付款'], ['微信', '确认付款']])('after a failed assessment the deposit is paid anew by %s, and cancelled before', async (way, pays) => {
  const user = startApp('oa-index');
  await tap(user, '晋升勇士组', '重新开始晋升', '确定晋升');
  await see('¥99');
  await tap(user, '支付宝', '确定');
  await user.click(await screen.findByRole('button', { name: '取消' }));
  await quiet();
  expect(warriorOf('partner').state).toBe('fail');
  await tap(user, way, '确定');
  if (pays) await user.click(await screen.findByRole('button', { name: pays }));
  else await enterPassword();
  await see('支付成功!');
  expect(bills.filter(({ paid }) => paid)).toMatchObject([{ goods: 'JSYSZ', amount: '99.00' }]);
  expect(warriorOf('partner').state).toBe('checking');
  pressBack();
  await vi.waitFor(() => expect(names()).toBe('root'));
});

test('a refused diploma is handed in again and passes, then the assessment does and gives the deposit back', async () => {
  const user = startApp('oa-index', { as: 'merchant' });
  await tap(user, '晋升勇士组', '审核失败', '再次提交审核', '提交审核');
  await says('请上传您的毕业证');
  await tap(user, '上传毕业证');
  await user.click(await screen.findByText('照片'));
  await givePhoto(user);
  await vi.waitFor(() => expect(screen.queryByText('上传毕业证')).toBeNull());
  // It arrives although nobody says so.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'lost', path: 'warInfoSave' });
  await tap(user, '提交审核');
  await see('毕业证资料审核中，请耐心等待~');
  await vi.waitFor(() => expect(names()).toBe('root oaCenterIndex promotionChecking oaAudit'));
  pressBack();
  await see('审核中');

  const merchant = accountUser('merchant');
  const before = balance(merchant, 'wallet');
  expect(decide({ kind: '勇士毕业证', id: merchant.guid, label: '通过' })).toBe('');
  expect(decide({ kind: '勇士组考核', id: merchant.guid, label: '通过' })).toBe('');
  expect(balance(merchant, 'wallet').minus(before).toFixed(2)).toBe('99.00');
  startApp('oa-index', { as: 'merchant' });
  await tap(user, '晋升勇士组');
  await see('考核成功！');
  await see('已完善');
});

test('without a number of its own the company wants one with the diploma', async () => {
  changeAnswers('warInfoBack', /"tel":"\d+"/g, '"tel":""');
  const user = startApp('oa-perfect-data');
  await quiet();
  await tap(user, '提交审核');
  await says('请输入正确的手机号');
});

test('who leaves once the diploma is handed in is not led on to its review', async () => {
  const user = startApp('oa-perfect-data');
  await tap(user, '上传毕业证');
  await user.click(await screen.findByText('照片'));
  await givePhoto(user);
  await vi.waitFor(() => expect(screen.queryByText('上传毕业证')).toBeNull());
  await tap(user, '提交审核');
  await vi.waitFor(() => expect(warriorOf('merchant').diploma.state).toBe('shenhezhong'));
  await quiet();
  pressBack();
  await new Promise(resolve => { setTimeout(resolve, 1300); });
  expect(names()).toBe('root');
});

test('an assessment that runs out under another page closes only its own, and the centre knows', async () => {
  const user = startApp('oa-index', { as: 'merchant' });
  warriorOf('merchant').end = Date.now() + 1500;
  await tap(user, '晋升勇士组');
  await see('考核中…');
  openWin({ name: 'above', page: 'oa-pro-parter' });
  await vi.waitFor(() => expect(names()).toBe('root oaCenterIndex above'));
  await quiet();
  pressBack();
  await tap(user, '晋升勇士组');
  await see(/^考核期已结束/);
});

test('whoever passes while the centre is open is not told that the time has run out, and sees the success next', async () => {
  const user = startApp('oa-index', { as: 'merchant' });
  await see('晋升勇士组');
  Object.assign(warriorOf('merchant'), { state: 'success' });
  await tap(user, '晋升勇士组');
  await says('考核已结束');
  await quiet();
  await tap(user, '晋升勇士组');
  await see('考核成功！');
});

test('whoever has passed is not thrown out', async () => {
  Object.assign(warriorOf('merchant'), { state: 'success' });
  startApp('oa-check', { as: 'merchant', data: { checkStatus: 'success' } });
  await see('考核成功！');
  await new Promise(resolve => { setTimeout(resolve, 1300); });
  expect(names()).toBe('root promotionChecking');
});
