import type { UserEvent } from '@testing-library/user-event';
import { fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { answerDialog, dialog } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { run } from '@/engine/windows';
import { quiet } from '../../../../tests/pages';
import { startApp } from '../../../../tests/phone';
import { answer, changeAnswers, enterPassword, givePhoto, names, says, see, tap, top } from '../../../../tests/hand';
import { cases } from '../../../../standin/cases';
import { decide } from '../../../../standin/decisions';
import { failNow } from '../../../../standin/failure';
import { balance, bills } from '../../../../standin/money';
import { planCar } from '../../../../standin/plan';
import { accountUser } from '../../../../standin/world';

const wallet = () => balance(accountUser('owner'), 'wallet').toFixed(2);
const newest = () => cases.at(-1)!;

async function takePhoto(user: UserEvent, place: number) {
  const slot = await vi.waitFor(() => place > 4 ? top().getByLabelText(`第${place}张`) : top().getByText(new RegExp(`^${place}、`)));
  await user.click(slot);
  if (place <= 4) await answer(1);
  await givePhoto(user);
  await quiet();
}

/** Fills the form but for its photos and sends it, with two quick taps at the end. */
async function send(user: UserEvent) {
  await fireEvent.update(top().getByPlaceholderText('请输入您的联系姓名'), '林知夏');
  await fireEvent.update(top().getByPlaceholderText('请输入您的联系电话'), '13800000001');
  await tap(user, /我已知晓/, '提交');
  const confirm = await see('确定');
  confirm.click();
  confirm.click();
  expect(await answer()).toContain('确认提交');
  await see('申请成功！');
  expect(dialog.value).toBeUndefined();
}

test('a claim: photos, one upload failing, refused, sent again, assessed, paid from the wallet, repaired and published', async () => {
  phone.permissions = { camera: true, location: true };
  const user = startApp('srb-mutual-aid-application');
  await tap(user, '提交');
  await vi.waitFor(() => expect(screen.getAllByText('请选择车辆')).toHaveLength(2));
  await tap(user, '请选择车辆', '川A8Z66K', '拍照上传');
  for (const place of [1, 2, 3]) await takePhoto(user, place);
  await tap(user, '提交');
  await screen.findByText('至少上传4张照片');
  failNow({ kind: 'silent', path: 'storage', times: 1 });
  await takePhoto(user, 5);
  await screen.findByText('图片上传失败。');
  pressBack();
  expect(await answer(1)).toBe('图片未提交，是否确定退出');
  for (const place of [5, 6]) await takePhoto(user, place);
  await tap(user, '提交', '确定');
  await see('已传5张照片');
  const before = cases.length;
  failNow({ kind: 'lost', path: 'apply_help', times: 1 });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await send(user);
  expect(cases).toHaveLength(before + 1);
  expect(newest()).toMatchObject({ status: 'WAIT', car_guid: 'car-1', photos: expect.stringMatching(/^user-owner\/\d{13}1\.jpg,.*5\.jpg,.*6\.jpg$/) as string });

  const decideIt = (label: string, typed = '') => decide({ kind: '互助申请', id: newest().guid, label, typed });
  decideIt('退回', '看不清伤痕');
  await tap(user, '立即查看');
  const [returned] = await vi.waitFor(() => top().getAllByText('审核失败'));
  expect(returned!.closest('button')!.textContent).not.toContain('申请金额');
  await user.click(returned!);
  await see('看不清伤痕');
  await tap(user, '重新申请', '请选择车辆', '川A8Z66K', '拍照上传');
  for (const place of [1, 2, 3, 4]) await takePhoto(user, place);
  await tap(user, '提交', '确定');
  await see('已传4张照片');
  await send(user);
  decideIt('通过');
  expect(decideIt('定损', 'abc')).toBe('请填写金额');
  decideIt('定损', '800');

  await tap(user, '立即查看');
  await user.click((await vi.waitFor(() => top().getAllByText('待支付')))[0]!);
  // The second damage in a year: 30 % are the member's.
  await tap(user, '待支付（240.00元）', '钱包', '支付');
  await enterPassword();
  await see('支付成功!');
  expect(wallet()).toBe('2478.40');
  pressBack();
  expect(names().split(' ').at(-1)).toBe('srb-my-guarantee');
  await vi.waitFor(() => expect(top().getAllByText('待支付')).toHaveLength(1));
  expect(decideIt('完成维修') + decideIt('交车')).toBe('');

  startApp('srb-publicity');
  await tap(user, /已帮助/);
  const [published] = await vi.waitFor(() => screen.getAllByText(/川A8Z66K/, { selector: '.case p' }));
  expect(published!.closest('section')!.textContent).toContain('维修价格:800.00元');
});

test('the own share is paid once: cancelled, without an answer, then found paid', async () => {
  const user = startApp('srb-mutual-online-payment');
  await tap(user, '支付');
  await user.click(await screen.findByRole('button', { name: '取消' }));
  await quiet();
  if (dialog.value) answerDialog(0);
  failNow({ kind: 'lost', path: 'wxpay/pay', times: 1 });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await tap(user, '支付');
  await user.click(await screen.findByRole('button', { name: '确认付款' }));
  expect(await answer()).toContain('可能已经付款');
  await see('已支付');
  expect(top().queryByText('支付')).toBeNull();
  expect(bills.filter(({ goods, paid }) => goods === 'SRBHZ' && paid)).toHaveLength(1);
});

test('a wallet of which the server tells nothing isn\'t called short', async () => {
  changeAnswers('REPAIR/car_numlist', /.+/gs, '{"status":201,"msg":"钱包已冻结"}');
  const user = startApp('srb-mutual-online-payment');
  await tap(user, /^钱包/, '支付');
  await says('钱包已冻结');
});

test('without the agreement the balance is topped up; who ticks it signs first and then pays less', async () => {
  planCar('car-1')!.isSigned = false;
  const user = startApp('srb-mutual-online-payment');
  await see('充值Sorbel账户金额');
  await see('¥133.90');
  await tap(user, '自动续费协议', '支付');
  await screen.findByTitle('支付宝签约');
  planCar('car-1')!.isSigned = true;
  pressBack();
  await vi.waitFor(() => expect(top().queryByText('充值Sorbel账户金额')).toBeNull());
  await vi.waitFor(() => expect(top().getAllByText('¥114.00')).toHaveLength(3));
});

test('a first claim that costs nothing is told to the server by the wallet, not by WeChat', async () => {
  cases.splice(0, cases.length, ...cases.filter(({ car_guid, status }) => car_guid !== 'car-1' || status === 'LOSSED'));
  const user = startApp('srb-mutual-online-payment');
  await vi.waitFor(() => expect(top().getAllByText('¥0.00').length).toBeGreaterThan(1));
  await tap(user, '微信', '支付');
  await enterPassword();
  await see('支付成功!');
  expect(screen.queryByRole('button', { name: '确认付款' })).toBeNull();
  expect(bills.find(({ goods, paid }) => goods === 'SRBHZ' && paid)?.amount).toBe('0.00');
});

test('clips from the dashcam stay with the car that has it, and go with any other choice', async () => {
  const data = { uplodearry: 'a.mp4,b.mp4', car_id: '', carNum: '', car_guid: '', bind_token: 'bind-user-owner-1' };
  const user = startApp('srb-mutual-aid-application', { data });
  await tap(user, '提交');
  await vi.waitFor(() => expect(screen.getAllByText('请选择车辆')).toHaveLength(2));
  await tap(user, '请选择车辆', '川A8Z66K');
  await see('川A8Z66K');
  await see('已传视频');
  await tap(user, '川A8Z66K', '川A8Z66K');
  await see('上传视频');
  sendEvent('video_stutas', { uplodearry: 'c.mp4', car_nums: '川AD39201' });
  await see('上传视频');
  sendEvent('video_stutas', { uplodearry: 'c.mp4', car_nums: '川A8Z66K' });
  await see('已传视频');
});

test('a car without protection is refused, and leaving forgets the photos', async () => {
  planCar('car-1')!.protectedSince = undefined;
  planCar('car-1')!.photoState = 'WAIT';
  store.set('imgsrc', 'user-owner/1.jpg');
  const user = startApp('srb-mutual-aid-application');
  await tap(user, '请选择车辆', '川A8Z66K');
  expect(await answer()).toContain('不在保障期');
  await see('请选择车辆');
  pressBack();
  expect([names(), store.get('imgsrc')]).toEqual(['root', undefined]);
});

test('without a position the claim asks for it once more before it gives up', async () => {
  phone.position = 'none';
  const user = startApp('srb-mutual-aid-application');
  await tap(user, '请选择车辆', '川A8Z66K');
  await see('川A8Z66K');
  await fireEvent.update(top().getByPlaceholderText('请输入您的联系姓名'), '林知夏');
  await fireEvent.update(top().getByPlaceholderText('请输入您的联系电话'), '13800000001');
  store.set('imgsrc', [1, 2, 3, 4].map(i => `user-owner/${i}.jpg`).join(','));
  run('srb-mutual-aid-application', 'srb-mutual-aid-application', 'Caching');
  await see('已传4张照片');
  await tap(user, /我已知晓/, '提交');
  await screen.findByText('定位获取失败');
  phone.position = { lat: 30.57, lng: 104.07 };
  await tap(user, '提交');
  await see('温馨提示');
});

test.each([['srb-my-center', '互助申请', '保障中'], ['vtl-index-application', '申请互助', '申请互助']] as const)('who has refused the position hears on %s how to allow it', async (page, button, loaded) => {
  phone.permissions = { location: false };
  const user = startApp(page);
  await screen.findAllByText(loaded);
  await user.click(screen.getByText(button));
  expect(await answer()).toBe('请在手机的“设置”里允许“Mirelo养车”使用位置信息。');
});
