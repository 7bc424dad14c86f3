import { fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { store } from '@/engine/store';
import { run } from '@/engine/windows';
import { coupons } from '../../../../standin/coupons';
import { customers } from '../../../../standin/customers';
import { failNow } from '../../../../standin/failure';
import { accounts } from '../../../../standin/world';
import { answerTo, names, says, see, tap, top } from '../../../../tests/hand';
import { startApp } from '../../../../tests/phone';

const fill = async (field: string, text: string, place = 0) => { await fireEvent.update((await vi.waitFor(() => top().getAllByPlaceholderText(field)))[place]!, text); };

test('a first record is checked entry by entry and brings the coupon', async () => {
  customers.splice(0);
  const start = Date.now();
  const user = startApp('yuyue-information-entry', { as: 'merchant', data: { biantype: 1, lu: 2 } });
  store.set('bus_guid', 'shop-1');
  const submit = async () => user.click(await vi.waitFor(() => top().getByRole('button', { name: '确定' })));
  const missing = async (mistake: string) => {
    await submit();
    await says(mistake);
  };
  /** The wheel begins with today, or with the date that was chosen. */
  const date = async (label: string | RegExp, days: number) => {
    vi.setSystemTime(start + days * 86_400_000);
    await user.click((await screen.findAllByText(label))[0]!);
    await user.click(await vi.waitUntil(() => document.querySelector('.van-picker__confirm')));
    await vi.waitFor(() => expect(document.querySelector('.van-picker__confirm')).toBeNull());
  };
  await missing('请输入姓名');
  await fill('请填写姓名', '陈师傅');
  await fill('请填写手机号', '12412345678');
  await missing('请输入正确手机号');
  await fill('请填写手机号', '13800000003');
  await fill('请填写身份证号', '51010719880312551x');
  await missing('请选择车辆');
  await user.click(top().getAllByText('请选择车辆').at(-1)!);
  await tap(user, /川A71C09/);
  await fill('请输入车架号', 'LYT65209XN1000345');
  await missing('请选择投保公司');
  await tap(user, '投保公司', '其他');
  await tap(user, '选择险种', '座位险-司机', '确定');
  await see('司机险');
  await date('请选择开始时间', 0);
  await date('请选择结束时间', 365);
  await date('请选择时间', 0);
  await missing('请选择预计保养时间');
  await date('请选择时间', 90);
  await fill('请填写', '10000');
  await missing('请输入已行驶公里数');
  await fill('请填写', '8000', 1);
  await submit();
  await answerTo('确认提交', 0);
  await answerTo('添加用户信息成功', 0);
  await vi.waitFor(() => expect(names()).toBe('root'));
  expect(customers).toMatchObject([{ user: accounts.merchant, car_guid: 'car-4', car_num: '川A71C09', bx_com: '其他', bx_com_id: '', sjx: 'YES', csx: 'NO', by_km: '10000', yi_by_km: '8000' }]);
  expect(coupons[0]).toMatchObject({ user: accounts.merchant, free: '¥100' });
});

test('a record is edited from its view, which shows the change also when its answer is lost; what the server refuses stays in the form', async () => {
  const user = startApp('user_info', { as: 'merchant', data: { ...customers[0]! } });
  store.set('bus_guid', 'shop-1');
  await see('交强险,三者险,司机险,车损险');
  const edit = async () => {
    run('user_info', 'user_info', 'user_edit');
    await vi.waitFor(() => expect(names()).toBe('root user_info yuyue-information-entry'));
  };
  await edit();
  await fill('请输入车架号', 'LHL71808XKN099999');
  await tap(user, '投保公司', '忘记了', '确定');
  await answerTo('确认提交编辑', 0);
  await answerTo('编辑用户信息成功', 0);
  await see('LHL71808XKN099999');
  await see('忘记了');
  expect(customers[0]).toMatchObject({ car_pro: '海澜', car_pro_sub: 'S8', bx_com_id: '', szx: 'YES' });

  await edit();
  await fill('请输入车架号', 'LHL71808XKN088888');
  vi.spyOn(console, 'error').mockImplementation(() => {});
  failNow({ kind: 'lost', path: 'edit_user', times: 1 });
  await tap(user, '确定');
  await answerTo('确认提交编辑', 0);
  await answerTo('网络故障', 0);
  await screen.findByText('LHL71808XKN088888');

  await fill('请输入车架号', 'LHL71808XKN077777');
  customers.splice(0);
  await tap(user, '确定');
  await answerTo('确认提交编辑', 0);
  await says('没有找到这条资料');
  expect(names()).toBe('root user_info yuyue-information-entry');
});
