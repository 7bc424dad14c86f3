import { fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { store } from '@/engine/store';
import { callPage } from '@/engine/windows';
import { coupons } from '../../../../standin/coupons';
import { merchantCarRecords } from '../../../../standin/customers';
import { setServerFailure } from '../../../../standin/failure';
import { demoGuids } from '../../../../standin/world';
import {
  answerDialogContaining,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  getTopWindowQueries,
} from '../../../../tests/actions';
import { replaceInResponses } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

const fill = async (field: string, text: string, index = 0) => {
  await fireEvent.update((await vi.waitFor(() => getTopWindowQueries().getAllByPlaceholderText(field)))[index]!, text);
};

test('the customer form names a missing or wrong field, and the first record earns the merchant a coupon', async () => {
  merchantCarRecords.splice(0);
  const start = Date.now();
  const user = startApp('yuyue-information-entry', { as: 'merchant', data: { biantype: 1, lu: 2 } });
  // A shop that he has left.
  store.set('bus_guid', 'shop-2');
  await waitForText(/^资料将提交给您的服务门店：/);
  const submit = async () =>
    user.click(await vi.waitFor(() => getTopWindowQueries().getByRole('button', { name: '确定' })));
  const expectFormError = async (text: string) => {
    await submit();
    await expectToast(text);
  };
  /** Picks a date by setting the clock: the picker opens on today. */
  const pickDate = async (label: string | RegExp, days: number) => {
    vi.setSystemTime(start + days * 86_400_000);
    await user.click((await screen.findAllByText(label))[0]!);
    await user.click(await vi.waitUntil(() => document.querySelector('.van-picker__confirm')));
    await vi.waitFor(() => expect(document.querySelector('.van-picker__confirm')).toBeNull());
  };
  await expectFormError('请输入姓名');
  await fill('请填写姓名', '陈师傅');
  await fill('请填写手机号', '12412345678');
  await expectFormError('请输入正确手机号');
  await fill('请填写手机号', '13800000003');
  await fill('请填写身份证号', '51010719880312551x');
  await expectFormError('请选择车辆');
  await user.click(getTopWindowQueries().getAllByText('请选择车辆').at(-1)!);
  await tap(user, /川A71C09/);
  await fill('请输入车架号', 'LYT65209XN1000345');
  await expectFormError('请选择投保公司');
  await tap(user, '投保公司', '其他');
  await tap(user, '选择险种', '座位险-司机', '确定');
  await waitForText('司机险');
  await pickDate('请选择开始时间', 0);
  await pickDate('请选择结束时间', 365);
  await pickDate('请选择时间', 0);
  await expectFormError('请选择预计保养时间');
  await pickDate('请选择时间', 90);
  await fill('请填写', '10000');
  await expectFormError('请输入已行驶公里数');
  await fill('请填写', '8000', 1);
  await submit();
  await answerDialogContaining('确认提交', 0);
  await answerDialogContaining('添加用户信息成功', 0);
  await vi.waitFor(() => expect(joinWindowNames()).toBe('root'));
  expect(merchantCarRecords).toMatchObject([
    {
      user: demoGuids.merchant,
      car_guid: 'car-4',
      car_num: '川A71C09',
      bx_com: '其他',
      bx_com_id: '',
      sjx: 'YES',
      csx: 'NO',
      by_km: '10000',
      yi_by_km: '8000',
    },
  ]);
  expect(coupons[0]).toMatchObject({ user: demoGuids.merchant, free: '¥100' });
});

test('an edited customer record shows the change although the reply is lost', async () => {
  const user = startApp('user_info', { as: 'merchant', data: { ...merchantCarRecords[0]! } });
  store.set('bus_guid', 'shop-1');
  await waitForText('交强险,三者险,司机险,车损险');
  replaceInResponses('Custom/info_user', /"(\w+_km)":"(\d+)"/g, '"$1":$2');
  const edit = async () => {
    callPage('user_info', 'user_info', 'user_edit');
    await vi.waitFor(() => expect(joinWindowNames()).toBe('root user_info yuyue-information-entry'));
  };
  await edit();
  // The shop notes the maintenance meanwhile.
  merchantCarRecords[0]!.by_km = '12345';
  await fill('请输入车架号', 'LHL71808XKN099999');
  await tap(user, '投保公司', '忘记了', '确定');
  await answerDialogContaining('确认提交编辑', 0);
  await answerDialogContaining('编辑用户信息成功', 0);
  await waitForText('LHL71808XKN099999');
  await waitForText('忘记了');
  expect(merchantCarRecords[0]).toMatchObject({
    car_pro: '海澜',
    car_pro_sub: 'S8',
    bx_com_id: '',
    szx: 'YES',
    by_km: '12345',
  });

  await edit();
  await fill('请输入车架号', 'LHL71808XKN088888');
  setServerFailure({ kind: 'lost', path: 'edit_user', times: 1 });
  await tap(user, '确定');
  await answerDialogContaining('确认提交编辑', 0);
  await answerDialogContaining('网络故障', 0);
  await screen.findByText('LHL71808XKN088888');

  await fill('请输入车架号', 'LHL71808XKN077777');
  merchantCarRecords.splice(0);
  await tap(user, '确定');
  await answerDialogContaining('确认提交编辑', 0);
  await expectToast('没有找到这条资料');
  expect(joinWindowNames()).toBe('root user_info yuyue-information-entry');
});
