import { screen, within } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { dialog } from '@/engine/dialogs';
import { closeWin } from '@/engine/windows';
import { refreshPaths } from '@/widget/script/auto-refresh';
import { pressCaseButton } from '../../../../standin/decisions';
import { setServerFailure, REFUSAL_REASON } from '../../../../standin/failure';
import { applications } from '../../../../standin/partner-applications';
import {
  answerDialogContaining,
  pressDialogButton,
  uploadPhoto,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  getTopWindowQueries,
  waitForRequests,
} from '../../../../tests/actions';
import { holdRequests } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

const fillIn = async (user: ReturnType<typeof startApp>, placeholder: string, text: string) => {
  const field = await vi.waitFor(
    () => within(getTopWindowQueries().getByRole('tabpanel')).getAllByPlaceholderText(placeholder)[0]!,
  );
  await user.clear(field);
  await user.type(field, text);
};
async function addPhoto(user: ReturnType<typeof startApp>, hint = '添加照片') {
  await tap(user, hint);
  await user.click(await screen.findByText('照片'));
  await uploadPhoto(user);
}

test('an agent application needs an accepted phone number and photos', async () => {
  const user = startApp('user-apply-agent', { as: 'owner' });
  await fillIn(user, '请输入姓名', '林知夏');
  await fillIn(user, '请输入手机号', '13800000004');
  await fillIn(user, '请输入身份证号', '51010419920315122X');
  expect(await pressDialogButton()).toBe('该手机号已通过申请，请勿重复提交');
  await fillIn(user, '请输入收货地址', '成都市天府三街218号');
  await tap(user, '提交');
  await expectToast('该手机号已通过申请，请勿重复提交');
  await fillIn(user, '请输入手机号', '13800000001');
  await tap(user, '提交');
  await expectToast('请上传图片');
  setServerFailure({ kind: 'silent', path: 'storage' });
  await addPhoto(user);
  await vi.waitUntil(() => dialog.value);
  setServerFailure();
  await answerDialogContaining('图片上传失败', 0);
  await vi.waitFor(() => expect(getTopWindowQueries().getAllByText('添加照片')).toHaveLength(1));
  await addPhoto(user);
  await vi.waitFor(() => expect(getTopWindowQueries().queryByText('添加照片')).toBeNull());
  await tap(user, '提交');
  await vi.waitFor(() => expect(joinWindowNames()).toMatch(/user-apply-record$/));
  await waitForText('审核中');

  const application = applications.find(({ user: owner }) => owner === 'user-owner')!;
  expect(
    application.imgs!.split(',').every(address => /^http.*\/picture\/REPAIR\/user-owner\/\d+[12]\.jpg$/.test(address)),
  ).toBe(true);
  expect(pressCaseButton({ kind: '合伙人申请', id: String(application.id), label: '退回', typed: '凭证不清楚' })).toBe(
    '',
  );
  await tap(user, '代理商申请', '审核失败');
  await waitForText('凭证不清楚');
  await waitForText('暂无物流信息~');
});

test('an application that is decided while its details are open shows the new state and the reason', async () => {
  startApp('user-apply-wait');
  await waitForText('暂无物流信息~');
  pressCaseButton({ kind: '合伙人申请', id: '3', label: '退回', typed: '凭证不清楚' });
  refreshPaths(['Distributor/vt_apply_list']);
  for (const text of ['申请失败', '审核失败', '凭证不清楚']) await waitForText(text);
});

test('a stock request arrives although the reply is lost', async () => {
  const user = startApp('user-apply-agent', { as: 'owner' });
  setServerFailure({ kind: 'silent', path: 'vt_apply_can' });
  await fillIn(user, '请输入姓名', '林知夏');
  await fillIn(user, '请输入手机号', '13800000001');
  await tap(user, '提交');
  await expectToast('网络故障,请稍后再试。');
  setServerFailure({ kind: 'lost', path: 'vt_get_add' });
  await tap(user, '要货申请');
  for (const [placeholder, text] of Object.entries(stockFormTexts)) await fillIn(user, placeholder, text);
  await user.type(getTopWindowQueries().getAllByPlaceholderText('请输入姓名').at(-1)!, '赵一鸣');
  for (const emptySlots of [1, 0]) {
    await addPhoto(user, '添加图片');
    await vi.waitFor(() => expect(getTopWindowQueries().queryAllByText('添加图片')).toHaveLength(emptySlots));
  }
  await tap(user, '提交');
  await waitForText('审核中');
  await expectToast('申请已提交');
  setServerFailure({ kind: 'unable', path: 'vt_get_list', times: 1 });
  await tap(user, '要货申请', /点击重试/);
  await waitForText('审核中');
  expect(applications.filter(({ user: owner }) => owner === 'user-owner')).toHaveLength(1);
});

test("a refused check of the phone number shows the server's reason, not a wrong number", async () => {
  const user = startApp('user-apply-agent', { as: 'owner' });
  await fillIn(user, '请输入姓名', '林知夏');
  setServerFailure({ kind: 'refused', path: 'vt_apply_can' });
  await fillIn(user, '请输入手机号', '13800000001');
  await tap(user, '提交');
  await expectToast(REFUSAL_REASON);
  expect(dialog.value).toBeUndefined();
  setServerFailure();
  await tap(user, '提交');
  await expectToast('身份证号有误,请重新输入');
});

test("a late refusal of a phone number that was corrected meanwhile isn't shown", async () => {
  const user = startApp('user-apply-agent', { as: 'owner' });
  const held = holdRequests('13800000004');
  await fillIn(user, '请输入手机号', '13800000004');
  await fillIn(user, '请输入姓名', '林知夏');
  await fillIn(user, '请输入手机号', '13800000001');
  expect(held).toHaveLength(1);
  held[0]!();
  await tap(user, '提交');
  await expectToast('身份证号有误,请重新输入');
  await waitForRequests();
  expect(dialog.value).toBeUndefined();
});

test('the user can switch to another tab while the phone number is empty', async () => {
  const user = startApp('user-apply-agent', { as: 'owner' });
  await user.click(await vi.waitFor(() => getTopWindowQueries().getByPlaceholderText('请输入手机号')));
  await tap(user, '经销商申请');
  await waitForText('地区选择');
  expect(dialog.value).toBeUndefined();
});

test('an accepted application shows its shipment, and a new application starts empty', async () => {
  const user = startApp('user-apply-agent', { as: 'partner' });
  await fillIn(user, '请输入姓名', '苏晴');
  await tap(user, '申请记录', '审核成功');
  await waitForText(/已发货|已揽收|运输|到达|离开/);
  closeWin('user-apply-success');
  await tap(user, '新增记录');
  await vi.waitFor(() =>
    expect((getTopWindowQueries().getByPlaceholderText('请输入姓名') as HTMLInputElement).value).toBe(''),
  );
});

const distributorFormTexts = {
  请输入姓名: '林知夏',
  请输入手机号: '13800000001',
  请输入身份证号: '510104199203151220',
  请输入收货地址: '天府三街218号',
};
const stockFormTexts = {
  请输入姓名: '林知夏',
  请输入运营商手机号: '13800000001',
  请输入金额: '11040',
  请输入要货总数量: '30.00',
  请输入经销商手机号: '13811112222',
  请输入要货数量: '20',
  请输入地址: '泰山南路72号',
};
test.each([
  [
    '经销商申请',
    distributorFormTexts,
    '请选择地区',
    { kind: 'jxs', province: '北京市', city: '北京市', area: '东城区' },
  ],
  [
    '要货申请',
    stockFormTexts,
    '请输入收货人姓名',
    { kind: 'yh', total_num: '30', receive_num: '20', receive_name: '赵一鸣' },
  ],
])('%s can be sent once all fields are filled in', async (title, fields, missing, sent) => {
  const user = startApp('user-apply-agent', { as: 'owner' });
  await tap(user, title);
  for (const [placeholder, text] of Object.entries(fields)) await fillIn(user, placeholder, text);
  for (const emptySlots of [1, 0]) {
    await addPhoto(user, '添加图片');
    await vi.waitFor(() => expect(getTopWindowQueries().queryAllByText('添加图片')).toHaveLength(emptySlots));
  }
  await tap(user, '提交');
  await expectToast(missing);
  if (sent.kind === 'jxs') await tap(user, '请选择地区', '市辖区', '东城区', '确定');
  else await user.type(getTopWindowQueries().getAllByPlaceholderText('请输入姓名').at(-1)!, '赵一鸣');
  await tap(user, '提交');
  await waitForText('审核中');
  expect(applications[0]).toMatchObject({ user: 'user-owner', ...sent });
});
