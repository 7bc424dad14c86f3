import type { UserEvent } from '@testing-library/user-event';
import { cleanup, fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { pressBack } from '@/engine/back';
import { answerDialog, dialog, toast } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { callPage, closeWin } from '@/engine/windows';
import { goOnAfterRestart, keepWindowsWhilePaused } from '@/screens/shell/restart';
import { aidCases } from '../../../../standin/aid-cases';
import { pressCaseButton } from '../../../../standin/decisions';
import { setServerFailure } from '../../../../standin/failure';
import { calculateBalance, bills } from '../../../../standin/money';
import { findPlanVehicle } from '../../../../standin/plan';
import { getDemoUser } from '../../../../standin/world';
import {
  pressDialogButton,
  enterPassword,
  fillIn,
  uploadPhoto,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  getTopWindowQueries,
  waitForRequests,
} from '../../../../tests/actions';
import { answerWith, editResponses } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

const getWalletBalance = () => calculateBalance(getDemoUser('owner'), 'wallet').toFixed(2);
const findNewestClaim = () => aidCases.at(-1)!;

async function takePhoto(user: UserEvent, slotNumber: number) {
  const slot = await vi.waitFor(() =>
    slotNumber > 4
      ? getTopWindowQueries().getByLabelText(`第${slotNumber}张`)
      : getTopWindowQueries().getByText(new RegExp(`^${slotNumber}、`)),
  );
  await user.click(slot);
  await pressDialogButton(1);
  await uploadPhoto(user);
  await waitForRequests();
}

/** Fills in what the form can't know, except the car and the photos, and sends it with a double tap. */
async function submitClaim(user: UserEvent) {
  await fireEvent.update(getTopWindowQueries().getByPlaceholderText('请输入您的联系姓名'), '林知夏');
  await tap(user, /我已知晓/, '提交');
  const confirm = await waitForText('确定');
  confirm.click();
  confirm.click();
  expect(await pressDialogButton()).toContain('确认提交');
  await waitForText('申请成功！');
  expect(dialog.value).toBeUndefined();
}

test('a refused claim is sent again, assessed, paid from the wallet and published', async () => {
  phone.permissions = { camera: true, location: true };
  const user = startApp('srb-mutual-aid-application');
  await tap(user, '提交');
  await vi.waitFor(() => expect(screen.getAllByText('请选择车辆')).toHaveLength(2));
  await tap(user, '请选择车辆', '川A8Z66K', '拍照上传');
  for (const slotNumber of [1, 2, 3]) await takePhoto(user, slotNumber);
  await tap(user, '提交');
  await screen.findByText('至少上传4张照片');
  setServerFailure({ kind: 'silent', path: 'storage', times: 1 });
  await takePhoto(user, 5);
  expect(await pressDialogButton(1)).toBe('图片上传失败。');
  pressBack();
  expect(await pressDialogButton(1)).toBe('图片未提交，是否确定退出');
  for (const slotNumber of [5, 6]) await takePhoto(user, slotNumber);
  await tap(user, '提交', '确定');
  await waitForText('已传5张照片');
  const before = aidCases.length;
  setServerFailure({ kind: 'lost', path: 'apply_help', times: 1 });
  await submitClaim(user);
  expect(aidCases).toHaveLength(before + 1);
  expect(findNewestClaim()).toMatchObject({
    status: 'WAIT',
    car_guid: 'car-1',
    photos: expect.stringMatching(/^user-owner\/\d{25}1\.jpg,.*5\.jpg,.*6\.jpg$/) as string,
  });

  const decideClaim = (label: string, typed = '') =>
    pressCaseButton({ kind: '互助申请', id: findNewestClaim().guid, label, typed });
  decideClaim('退回', '看不清伤痕');
  await tap(user, '立即查看');
  const [returned] = await vi.waitFor(() => getTopWindowQueries().getAllByText('审核失败'));
  expect(returned!.closest('button')!.textContent).not.toContain('申请金额');
  await user.click(returned!);
  await waitForText('看不清伤痕');
  await tap(user, '重新申请', '请选择车辆', '川A8Z66K', '已传5张照片');
  await takePhoto(user, 5);
  await tap(user, '提交', '确定');
  await waitForText('已传5张照片');
  setServerFailure({ kind: 'lost', path: 'apply_help', times: 1 });
  await submitClaim(user);
  expect(findNewestClaim().photos.match(/\d(?=\.jpg)/g)).toEqual(['1', '2', '3', '5', '6']);
  decideClaim('通过');
  expect(decideClaim('定损', 'abc')).toBe('请填写金额');
  decideClaim('定损', '800');

  await tap(user, '立即查看');
  await user.click((await vi.waitFor(() => getTopWindowQueries().getAllByText('待支付')))[0]!);
  // Second damage in a year: the member pays 30 %.
  await tap(user, '待支付（240.00元）', '钱包', '支付');
  await enterPassword();
  await waitForText('支付成功!');
  expect(getWalletBalance()).toBe('2478.40');
  pressBack();
  expect(joinWindowNames().split(' ').at(-1)).toBe('srb-my-guarantee');
  await vi.waitFor(() => expect(getTopWindowQueries().getAllByText('待支付')).toHaveLength(1));
  expect(decideClaim('完成维修') + decideClaim('交车')).toBe('');

  startApp('srb-publicity');
  await tap(user, /已帮助/);
  const [published] = await vi.waitFor(() => screen.getAllByText(/川A8Z66K/, { selector: '.case p' }));
  expect(published!.closest('section')!.textContent).toContain('维修价格:800.00元');
});

test.each([
  ['two names end with the same place', [11, 12, 13, 15, 25]],
  ['a name ends with no place', [17, 12, 13, 14]],
])('all photos of an earlier claim are sent again, also if %s', async (_, names) => {
  const imgsrc = names.map(name => `user-owner/${name}.jpg`).join(',');
  const user = startApp('srb-mutual-aid-img', { data: { imgsrc, timeUnix: '' } });
  await tap(user, '提交');
  expect(store.get('imgsrc')).toBe(imgsrc);
});

test("the member's share of a claim is paid only once although the reply to a payment is lost", async () => {
  const user = startApp('srb-mutual-online-payment');
  await tap(user, '支付');
  await user.click(await screen.findByRole('button', { name: '取消' }));
  await waitForRequests();
  if (dialog.value) answerDialog(0);
  setServerFailure({ kind: 'lost', path: 'wxpay/pay', times: 1 });
  await tap(user, '支付');
  await user.click(await screen.findByRole('button', { name: '确认付款' }));
  expect(await pressDialogButton()).toContain('可能已经付款');
  await waitForText('已支付');
  expect(getTopWindowQueries().queryByText('支付')).toBeNull();
  expect(bills.filter(({ goodsCode, isPaid }) => goodsCode === 'SRBHZ' && isPaid)).toHaveLength(1);
});

test("paying from the wallet shows the server's reason if the balance is unavailable", async () => {
  answerWith('REPAIR/car_numlist', { status: 201, msg: '钱包已冻结' });
  const user = startApp('srb-mutual-online-payment');
  await tap(user, /^钱包/, '支付');
  await expectToast('钱包已冻结');
});

test("a member can pay although the server doesn't say whether the agreement is signed", async () => {
  editResponses('Repair/sign_query', reply => Object.assign(reply, { is_sign: undefined }));
  const user = startApp('srb-mutual-online-payment');
  await tap(user, '支付');
  await screen.findByRole('button', { name: '确认付款' });
});

test('signing the auto-renewal agreement removes the recharge from the amount to pay', async () => {
  findPlanVehicle('car-1')!.isSigned = false;
  const user = startApp('srb-mutual-online-payment');
  await waitForText('充值Sorbel账户金额');
  await waitForText('¥133.90');
  await tap(user, '自动续费协议', '支付');
  await screen.findByTitle('支付宝签约');
  findPlanVehicle('car-1')!.isSigned = true;
  pressBack();
  await vi.waitFor(() => expect(getTopWindowQueries().queryByText('充值Sorbel账户金额')).toBeNull());
  await vi.waitFor(() => expect(getTopWindowQueries().getAllByText('¥114.00')).toHaveLength(3));
});

test('a claim that costs nothing is paid from the wallet, even if WeChat Pay is chosen', async () => {
  aidCases.splice(
    0,
    aidCases.length,
    ...aidCases.filter(({ car_guid, status }) => car_guid !== 'car-1' || status === 'LOSSED'),
  );
  const user = startApp('srb-mutual-online-payment');
  await vi.waitFor(() => expect(getTopWindowQueries().getAllByText('¥0.00').length).toBeGreaterThan(1));
  await tap(user, '微信', '支付');
  await enterPassword();
  await waitForText('支付成功!');
  expect(screen.queryByRole('button', { name: '确认付款' })).toBeNull();
  expect(bills.find(({ goodsCode, isPaid }) => goodsCode === 'SRBHZ' && isPaid)?.amount).toBe('0.00');
});

test('a claim keeps the dashcam videos of its car until the user chooses a car again', async () => {
  const data = { uplodearry: 'a.mp4,b.mp4', car_id: '', carNum: '', car_guid: '', bind_token: 'bind-user-owner-1' };
  const user = startApp('srb-mutual-aid-application', { data });
  await tap(user, '已传视频');
  await expectToast('请选择车辆');
  await vi.waitUntil(() => !toast.value);
  await tap(user, '提交');
  await vi.waitFor(() => expect(screen.getAllByText('请选择车辆')).toHaveLength(2));
  await tap(user, '请选择车辆', '川A8Z66K');
  await waitForText('川A8Z66K');
  await waitForText('已传视频');
  await tap(user, '川A8Z66K', '川A8Z66K');
  await waitForText('上传视频');
  sendEvent('video_stutas', { uplodearry: 'c.mp4', car_nums: '川AD39201' });
  await waitForRequests();
  await waitForText('上传视频');
  sendEvent('video_stutas', { uplodearry: 'c.mp4', car_nums: '川A8Z66K' });
  await waitForText('已传视频');
});

test('a claim keeps its dashcam videos if the request about the chosen car gets no reply', async () => {
  const data = { uplodearry: 'a.mp4,b.mp4', car_id: '', carNum: '', car_guid: '', bind_token: 'bind-user-owner-1' };
  const user = startApp('srb-mutual-aid-application', { data });
  setServerFailure({ kind: 'silent', path: 'car_auth', times: 1 });
  await tap(user, '请选择车辆', '川A8Z66K');
  expect(await pressDialogButton()).toContain('网络故障');
  await tap(user, '请选择车辆', '川A8Z66K');
  await waitForText('川A8Z66K');
  await waitForText('已传视频');
});

test("a claim drops another car's videos, also if the service names a dashcam without its token", async () => {
  editResponses('REPAIR/car_auth', reply => Object.assign(reply, { bind_token: undefined }));
  const data = { uplodearry: 'a.mp4,b.mp4', car_id: '2', carNum: '川AD39201', car_guid: 'car-2', bind_token: 'token' };
  const user = startApp('srb-mutual-aid-application', { data });
  await waitForText('已传视频');
  await tap(user, '川AD39201', '川A8Z66K');
  await waitForText('川A8Z66K');
  await waitForText('上传视频');
});

test('a member whose cars are all under observation is told so before he fills in a claim', async () => {
  const user = startApp('srb-index');
  await tap(user, '申请互助');
  await waitForText('请选择车辆');
  closeWin('srb-mutual-aid-application');
  Object.assign(findPlanVehicle('car-1')!, { protectedSince: undefined, photoState: 'WAIT' });
  await tap(user, '申请互助');
  expect(await pressDialogButton()).toBe('没有保障中的车辆，当前无法进行互助申请');
  expect(joinWindowNames()).not.toContain('srb-mutual-aid-application');
});

test('photos and clips of a claim outlast a refused car and a restart, until the user discards them', async () => {
  findPlanVehicle('car-1')!.protectedSince = undefined;
  findPlanVehicle('car-1')!.photoState = 'WAIT';
  const data = { uplodearry: 'a.mp4,b.mp4', car_id: '2', carNum: '川AD39201', car_guid: 'car-2', bind_token: 'token' };
  startApp('srb-mutual-aid-application', { data });
  await waitForText('川AD39201');
  store.set('imgsrc', 'user-owner/1.jpg');
  store.set('timeUnix', String(Date.now()));

  cleanup();
  const user = startApp('srb-mutual-aid-application');
  await tap(user, '川AD39201', '川A8Z66K');
  expect(await pressDialogButton()).toContain('不在保障期');
  for (const text of ['川AD39201', '已传1张照片', '已传视频']) await waitForText(text);
  pressBack();
  expect(await pressDialogButton(1)).toContain('是否确定退出');
  await waitForText('已传1张照片');
  pressBack();
  await pressDialogButton(0);
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root'));
  cleanup();
  startApp('srb-mutual-aid-application');
  await waitForText('拍照上传');
  await waitForText('上传视频');
});

/** The phone ends the hidden app, and loads it again when the user comes back. */
async function restart() {
  await waitForRequests();
  sendEvent('pause');
  cleanup();
  const user = startApp('index');
  goOnAfterRestart();
  await waitForRequests();
  return user;
}

test('after a restart a claim has its car, contact, place and clips, but not once it is sent', async () => {
  keepWindowsWhilePaused();
  let user = startApp('srb-mutual-aid-application');
  await tap(user, '请选择车辆', '川A8Z66K');
  await fillIn(user, '请输入您的联系姓名', '林大夏');
  await fillIn(user, '请输入您的联系电话', '13900000001');
  await fillIn(user, '请输入事故地点', '二环高架');
  await tap(user, '上传视频');
  await pressDialogButton(1);
  await tap(user, '事故车外1分钟');
  await user.upload(
    await vi.waitUntil(() => document.querySelector<HTMLInputElement>('input[type=file]')),
    new File(['video'], 'a.mp4', { type: 'video/mp4' }),
  );
  await expectToast('上传成功');

  user = await restart();
  expect(dialog.value).toBeUndefined();
  await tap(user, '确认上传');
  user = await restart();
  for (const text of ['川A8Z66K', '已传视频']) await waitForText(text);
  for (const text of ['林大夏', '13900000001', '二环高架']) getTopWindowQueries().getByDisplayValue(text);

  store.set('imgsrc', [1, 2, 3, 4].map(i => `user-owner/${i}.jpg`).join());
  callPage('srb-mutual-aid-application', 'srb-mutual-aid-application', 'Caching');
  await submitClaim(user);
  expect(findNewestClaim()).toMatchObject({ car_guid: 'car-1', place: '二环高架' });
  await restart();
  expect(joinWindowNames()).toBe('root srb-mutual-aid-success');
  cleanup();
  startApp('srb-mutual-aid-application');
  await waitForText('上传视频');
});

test("after a restart another car doesn't get the clips with which the claim began", async () => {
  keepWindowsWhilePaused();
  const data = { uplodearry: 'a.mp4,b.mp4', car_id: '2', carNum: '川AD39201', car_guid: 'car-2', bind_token: 'token' };
  const user = startApp('srb-mutual-aid-application', { data });
  await tap(user, '川AD39201', '川A8Z66K');
  await waitForText('川A8Z66K');
  await restart();
  await waitForText('川A8Z66K');
  await waitForText('上传视频');
});

test('who applies again finds the place and the name of his refused claim', async () => {
  Object.assign(
    aidCases.find(({ guid }) => guid === 'aid-103')!,
    { place: '二环高架', name: '林大夏' },
  );
  const user = startApp('srb-mutual-aid-apply', { data: { guid: 'aid-103' } });
  await tap(user, '重新申请');
  await waitForText(/^已传/);
  await waitForRequests();
  for (const text of ['二环高架', '林大夏']) getTopWindowQueries().getByDisplayValue(text);
});

test("photos of a claim stay hidden from the phone's next user", async () => {
  store.set('imgsrc', 'user-partner/1.jpg');
  store.set('timeUnix', String(Date.now()));
  startApp('srb-mutual-aid-application');
  await waitForText('拍照上传');
});

test('submitting a claim requests the position again if it is missing, and needs no address', async () => {
  phone.position = 'none';
  const user = startApp('srb-mutual-aid-application');
  await tap(user, '请选择车辆', '川A8Z66K');
  await waitForText('川A8Z66K');
  await fireEvent.update(getTopWindowQueries().getByPlaceholderText('请输入您的联系姓名'), '林知夏');
  await fireEvent.update(getTopWindowQueries().getByPlaceholderText('请输入您的联系电话'), '13800000001');
  store.set('imgsrc', [1, 2, 3, 4].map(i => `user-owner/${i}.jpg`).join(','));
  callPage('srb-mutual-aid-application', 'srb-mutual-aid-application', 'Caching');
  await waitForText('已传4张照片');
  await tap(user, /我已知晓/, '提交');
  await expectToast('请输入事故地点');
  phone.position = { lat: 30.57, lng: 104.07 };
  setServerFailure({ kind: 'silent', path: 'regeo' });
  await tap(user, '提交');
  await waitForText('温馨提示');
  const place = getTopWindowQueries().getByPlaceholderText<HTMLTextAreaElement>('请输入事故地点');
  expect(place.value).toBe('经度104.070000 纬度30.570000');
  await user.clear(place);
  await tap(user, '取消', '提交');
  await expectToast('请输入事故地点');
});

test.each([
  ['srb-my-center', '互助申请', '保障中'],
  ['vtl-index-application', '申请互助', '申请互助'],
] as const)('%s shows a user who refused the location permission how to allow it', async (page, button, loaded) => {
  phone.permissions = { location: false };
  const user = startApp(page);
  await screen.findAllByText(loaded);
  await user.click(screen.getByText(button));
  expect(await pressDialogButton()).toBe('请在手机的“设置”里允许“Mirelo养车”使用位置信息。');
});

test('who goes back while his first photo is still being sent is asked first', async () => {
  const user = startApp('srb-mutual-aid-img');
  setServerFailure({ kind: 'slow', path: 'regeo' });
  await user.click(await screen.findByText(/^1、/));
  await pressDialogButton(1);
  await uploadPhoto(user);
  await screen.findByText('数据加载中');
  pressBack();
  expect(await pressDialogButton(1)).toBe('图片未提交，是否确定退出');
  await expectToast('上传成功');
});
