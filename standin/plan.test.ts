import Big from 'big.js';
import { expect, test } from 'vitest';
import { claimAnswers } from './claims';
import { settleBill } from './money';
import { planAnswers } from './plan';
import { vehicles } from './vehicles';
import { accountUser } from './world';

const sum = (rows: { money: number | string }[]) => rows.reduce((all, { money }) => all.plus(money), new Big(0));

test('what a member\'s cars have left is what was paid for them less what they have shared', () => {
  const caller = { user: accountUser('owner') };
  const { car_list } = planAnswers['REPAIR/my']({ user_guid: '' }, caller);
  const { list: paid } = planAnswers['REPAIR/cz_log']({ user_guid: '' }, caller);
  const { total_money } = claimAnswers['REPAIR/helpother_lists']({ user_guid: '', time: '' }, caller);
  expect(sum(car_list).toFixed(2)).toBe(sum(paid).minus(total_money).toFixed(2));
});

test('who joins is counted once, and the money of each car is in the pool', () => {
  const user = accountUser('newcomer');
  const told = () => {
    const { join_num, remain_totalmoney } = planAnswers['Nrepair/index']({ user_guid: '' }, { user });
    return [join_num, remain_totalmoney];
  };
  const [members, money] = told().map(Number) as [number, number];
  function join(car_guid: string) {
    vehicles.push({ ...vehicles[2]!, id: car_guid, car_guid, user: user.guid });
    planAnswers['REPAIR/create_order']({ user_guid: '', car_guid, car_num: '', province: '', city: '', money: '9.9', pay_type: 'ALI', is_kou: 'NO', is_first: 'YES', orderNum: car_guid }, { user });
    settleBill(car_guid, 'ALIPAY');
  }
  join('car-90');
  expect(told()).toEqual([members + 1, (money + 9.9).toFixed(2)]);
  join('car-91');
  expect(told()).toEqual([members + 1, (money + 19.8).toFixed(2)]);
});
