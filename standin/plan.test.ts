import Big from 'big.js';
import { expect, test } from 'vitest';
import { claimHandlers } from './claims';
import { settleBill } from './money';
import { planHandlers } from './plan';
import { vehicles } from './vehicles';
import { getDemoUser } from './world';

const sumMoney = (rows: { money: number | string }[]) => rows.reduce((all, { money }) => all.plus(money), new Big(0));

test('the balance of all cars of a member is what was paid in minus the shared repair costs', () => {
  const caller = { user: getDemoUser('owner') };
  const { car_list } = planHandlers['REPAIR/my']({ user_guid: '' }, caller);
  const { list: paid } = planHandlers['REPAIR/cz_log']({ user_guid: '' }, caller);
  const { total_money } = claimHandlers['REPAIR/helpother_lists']({ user_guid: '', time: '' }, caller);
  expect(sumMoney(car_list).toFixed(2)).toBe(sumMoney(paid).minus(total_money).toFixed(2));
});

test('a new member with two cars counts once, but both payments go into the pool', () => {
  const user = getDemoUser('newcomer');
  const readPlan = () => {
    const { join_num, remain_totalmoney } = planHandlers['Nrepair/index']({ user_guid: '' }, { user });
    return [join_num, remain_totalmoney];
  };
  const [members, money] = readPlan().map(Number) as [number, number];
  function joinPlan(car_guid: string) {
    vehicles.push({ ...vehicles[2]!, id: car_guid, car_guid, user: user.guid });
    const order = planHandlers['REPAIR/create_order'](
      {
        user_guid: '',
        car_guid,
        car_num: '',
        province: '',
        city: '',
        money: '9.9',
        pay_type: 'ALI',
        is_kou: 'NO',
        is_first: 'YES',
      },
      { user },
    );
    settleBill((order as { orderNum: string }).orderNum, 'ALIPAY');
  }
  joinPlan('car-90');
  expect(readPlan()).toEqual([members + 1, (money + 9.9).toFixed(2)]);
  joinPlan('car-91');
  expect(readPlan()).toEqual([members + 1, (money + 19.8).toFixed(2)]);
});

test.each([
  ['NO', 'can still join the plan', 'car-3'],
  ['YES', 'was sold', 'car-former'],
])('the reply whether the auto-renewal is signed is %s for a car that %s', (is_sign, _, car_guid) => {
  expect(claimHandlers['Repair/sign_query']({ car_guid }, { user: getDemoUser('owner') })).toEqual({ is_sign });
});
