import { fireEvent, screen } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { toast } from '@/engine/dialogs';
import { bookingHandlers, bookings } from '../../../../standin/bookings';
import { setServerFailure, REFUSAL_REASON } from '../../../../standin/failure';
import { getDemoUser } from '../../../../standin/world';
import {
  pressDialogButton,
  joinWindowNames,
  expectToast,
  waitForText,
  tap,
  getTopWindowQueries,
} from '../../../../tests/actions';
import { replaceInResponses } from '../../../../tests/requests';
import { startApp } from '../../../../tests/start-app';

test('maintenance can be booked once all fields are filled in with a future time', async () => {
  const user = startApp('Appointment-add', { as: 'merchant', data: undefined, param: undefined });
  const count = bookings.length;
  const expectMistake = async (text: string) => {
    await tap(user, '提交');
    await vi.waitFor(() => expect(toast.value?.text).toBe(text));
  };
  await expectMistake('请输入姓名');
  await fireEvent.update(await screen.findByPlaceholderText('姓名'), '陈师傅');
  await fireEvent.update(screen.getByPlaceholderText('联系电话号码'), '13800000003');
  await expectMistake('请选择预约保养车辆');
  await user.click(getTopWindowQueries().getByText('保养车辆'));
  await tap(user, /川A71C09/);
  await expectMistake('请选择保养项目');
  const confirm = async () => user.click(await vi.waitUntil(() => document.querySelector('.van-picker__confirm')));
  await tap(user, '预约项目');
  await confirm();
  await expectMistake('请选择到店时间');
  vi.setSystemTime(new Date(2026, 11, 31, 23, 20));
  await tap(user, '到店时间');
  await waitForText('2027');
  expect(screen.queryByText('2025')).toBeNull();
  await confirm();
  await confirm();
  await waitForText('2027-01-01 00:00');
  vi.setSystemTime(new Date(2027, 0, 1, 0, 1));
  await tap(user, '提交');
  expect(await pressDialogButton()).toBe('确定预约');
  await expectToast('到店时间已过');
  vi.setSystemTime(new Date(2026, 11, 31, 23, 21));
  await tap(user, '提交');
  expect(await pressDialogButton()).toBe('确定预约');
  expect(await pressDialogButton()).toBe('预约成功');
  expect(bookings).toHaveLength(count + 1);
  expect(bookings[0]).toMatchObject({
    merchant: 'shop-1',
    user_project: '小保养',
    car_num: '川A71C09',
    user_tel: '13800000003',
  });
});

test('whoever books maintenance from the services finds his bookings', async () => {
  const user = startApp('car-more', { as: 'merchant' });
  await tap(user, '预约保养', '预约记录');
  await vi.waitFor(() => expect(joinWindowNames()).toMatch(/ Appointment-add yuyue-maintain-record$/));
});

test('a maintenance booking shows why it failed, and is made only once when the reply is lost', async () => {
  setServerFailure({ kind: 'unable', path: 'Custom/leader_is_bus' });
  const user = startApp('Appointment-add', {
    as: 'merchant',
    data: { car_guid: 'car-4', name: '陈师傅', tel: '13800000003' },
  });
  const count = bookings.length;
  const confirm = async () => user.click(await vi.waitUntil(() => document.querySelector('.van-picker__confirm')));
  await tap(user, '预约项目');
  await confirm();
  await tap(user, '到店时间');
  await confirm();
  await confirm();
  await tap(user, '提交');
  expect(await pressDialogButton()).toBe('确定预约');
  await expectToast(REFUSAL_REASON);
  setServerFailure({ kind: 'silent', path: 'baoyao' });
  await tap(user, '提交');
  expect(await pressDialogButton()).toBe('确定预约');
  await expectToast('网络故障,请稍后再试。');
  setServerFailure({ kind: 'lost', path: 'Custom/add_baoyao' });
  replaceInResponses('Custom/list_baoyao', /"user_tel":"(\d+)"/g, '"user_tel":$1');
  await tap(user, '提交');
  expect(await pressDialogButton()).toBe('确定预约');
  expect(await pressDialogButton()).toBe('预约成功');
  expect(bookings).toHaveLength(count + 1);
});

test("the booking details show the series of a customer's car only once", async () => {
  const visit = {
    user_name: '赵一鸣',
    user_tel: '13811112222',
    user_project: '小保养',
    user_time: '2099-01-01 10:00',
    user_remark: '',
  };
  bookingHandlers['Custom/add_baoyao'](
    { ...visit, user_guid: '', user_carguid: 'customer-car-1', b_guid: 'shop-1' },
    { user: getDemoUser('merchant') },
  );
  startApp('Appointment-details', { data: { id: bookings[0]!.id } });
  await screen.findByText('海澜 S8');
});
