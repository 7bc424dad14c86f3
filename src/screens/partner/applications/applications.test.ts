import { screen, within } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { dialog } from '@/engine/dialogs';
import { closeWin } from '@/engine/windows';
import { applications } from '../../../../standin/applications';
import { decide } from '../../../../standin/decisions';
import { failNow, REASON } from '../../../../standin/failure';
import { answer, givePhoto, names, says, see, tap, top } from '../../../../tests/hand';
import { startApp } from '../../../../tests/phone';

const write = async (user: ReturnType<typeof startApp>, place: string, text: string) => {
  const field = await vi.waitFor(() => within(top().getByRole('tabpanel')).getAllByPlaceholderText(place)[0]!);
  await user.clear(field);
  await user.type(field, text);
};
async function addPhoto(user: ReturnType<typeof startApp>, hint = '添加照片') {
  await tap(user, hint);
  await user.click(await screen.findByText('照片'));
  await givePhoto(user);
}

test('an agent applies with an accepted number and both proofs, and reads what becomes of it', async () => {
  const user = startApp('user-apply-agent', { as: 'owner' });
  await write(user, '请输入姓名', '林知夏');
  await write(user, '请输入手机号', '13800000004');
  await write(user, '请输入身份证号', '51010419920315122X');
  expect(await answer()).toBe('该手机号已通过申请，请勿重复提交');
  await write(user, '请输入收货地址', '成都市天府三街218号');
  await tap(user, '提交');
  await says('电话号码有误');
  await write(user, '请输入手机号', '13800000001');
  await tap(user, '提交');
  await says('请上传图片');
  failNow({ kind: 'silent', path: 'storage' });
  await addPhoto(user);
  await says('图片上传失败。');
  failNow();
  await addPhoto(user);
  await vi.waitFor(() => expect(top().getAllByText('添加照片')).toHaveLength(1));
  await addPhoto(user);
  await vi.waitFor(() => expect(top().queryByText('添加照片')).toBeNull());
  await tap(user, '提交');
  await vi.waitFor(() => expect(names()).toMatch(/user-apply-record$/));
  await see('审核中');

  const sent = applications.find(({ user: owner }) => owner === 'user-owner')!;
  expect(sent.imgs!.split(',').every(address => /^http.*\/picture\/REPAIR\/user-owner\/\d+[12]\.jpg$/.test(address))).toBe(true);
  expect(decide({ kind: '合伙人申请', id: String(sent.id), label: '退回', typed: '凭证不清楚' })).toBe('');
  await tap(user, '代理商申请', '审核失败');
  await see('凭证不清楚');
  await see('暂无物流信息~');
});

test('a stock request whose answer is lost has arrived all the same, and a number isn’t blamed for a missing answer', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const user = startApp('user-apply-agent', { as: 'owner' });
  failNow({ kind: 'silent', path: 'vt_apply_can' });
  await write(user, '请输入姓名', '林知夏');
  await write(user, '请输入手机号', '13800000001');
  await tap(user, '提交');
  await says('网络故障,请稍后再试。');
  failNow({ kind: 'lost', path: 'vt_get_add' });
  await tap(user, '要货申请');
  for (const [place, text] of Object.entries(stock)) await write(user, place, text);
  await user.type(top().getAllByPlaceholderText('请输入姓名').at(-1)!, '赵一鸣');
  for (const left of [1, 0]) {
    await addPhoto(user, '添加图片');
    await vi.waitFor(() => expect(top().queryAllByText('添加图片')).toHaveLength(left));
  }
  await tap(user, '提交');
  await see('审核中');
  failNow({ kind: 'unable', path: 'vt_get_list', times: 1 });
  await tap(user, '要货申请', /点击重试/);
  await see('审核中');
  expect(applications.filter(({ user: owner }) => owner === 'user-owner')).toHaveLength(1);
});

test('a right number isn’t blamed for a server in trouble', async () => {
  const user = startApp('user-apply-agent', { as: 'owner' });
  await write(user, '请输入姓名', '林知夏');
  failNow({ kind: 'refused', path: 'vt_apply_can' });
  await write(user, '请输入手机号', '13800000001');
  await tap(user, '提交');
  await says(REASON);
  expect(dialog.value).toBeUndefined();
  failNow();
  await tap(user, '提交');
  await says('身份证号有误,请重新输入');
});

test('who leaves the number empty may go on to another tab', async () => {
  const user = startApp('user-apply-agent', { as: 'owner' });
  await user.click(await vi.waitFor(() => top().getByPlaceholderText('请输入手机号')));
  await tap(user, '经销商申请');
  await see('地区选择');
  expect(dialog.value).toBeUndefined();
});

test('an application that passed shows its shipment, and a new one begins empty', async () => {
  const user = startApp('user-apply-agent', { as: 'partner' });
  await write(user, '请输入姓名', '苏晴');
  await tap(user, '申请记录', '审核成功');
  await see(/已发货|已揽收|运输|到达|离开/);
  closeWin('user-apply-success');
  await tap(user, '新增记录');
  await vi.waitFor(() => expect((top().getByPlaceholderText('请输入姓名') as HTMLInputElement).value).toBe(''));
});

const distributor = { 请输入姓名: '林知夏', 请输入手机号: '13800000001', 请输入身份证号: '510104199203151220', 请输入收货地址: '天府三街218号' };
const stock = {
  请输入姓名: '林知夏', 请输入运营商手机号: '13800000001', 请输入金额: '11040', 请输入要货总数量: '30', 请输入经销商手机号: '13811112222', 请输入要货数量: '20', 请输入地址: '泰山南路72号',
};
test.each([
  ['经销商申请', distributor, '请选择地区', { kind: 'jxs', province: '北京市', city: '北京市', area: '东城区' }],
  ['要货申请', stock, '请输入收货人姓名', { kind: 'yh', total_num: '30', receive_num: '20', receive_name: '赵一鸣' }],
])('%s is sent once nothing is missing', async (title, fields, missing, sent) => {
  const user = startApp('user-apply-agent', { as: 'owner' });
  await tap(user, title);
  for (const [place, text] of Object.entries(fields)) await write(user, place, text);
  for (const left of [1, 0]) {
    await addPhoto(user, '添加图片');
    await vi.waitFor(() => expect(top().queryAllByText('添加图片')).toHaveLength(left));
  }
  await tap(user, '提交');
  await says(missing);
  if (sent.kind === 'jxs') await tap(user, '请选择地区', '市辖区', '东城区', '确定');
  else await user.type(top().getAllByPlaceholderText('请输入姓名').at(-1)!, '赵一鸣');
  await tap(user, '提交');
  await see('审核中');
  expect(applications[0]).toMatchObject({ user: 'user-owner', ...sent });
});
