import { expect, test } from 'vitest';
import { vehicleHandlers } from '../vehicles';
import { getDemoUser } from '../world';
import { washHandlers } from '.';

test.each([
  ['轿车', '39.00'],
  ['SUV', '49.00'],
  ['面包车', '49.00'],
])('washing a car of the type %s costs ¥%s', (carType, price) => {
  const user = getDemoUser('newcomer');
  const added = vehicleHandlers['Car/carAdd'](
    {
      userGuid: user.guid,
      carNum: '川AD7246',
      carType,
      carPro: '星驰',
      carColor: '白色',
      proLogo: '',
      carProSub: 'e5',
    },
    { user },
  );
  expect(
    washHandlers['Service/money_detail'](
      {
        userGuid: user.guid,
        ws_id: '1',
        carGuid: (added as { carGuid: string }).carGuid,
        couponGuid: '',
        city_code: '',
      },
      { user },
    ),
  ).toMatchObject({ yuanjia: price });
});

test("guests and other users can't see or cancel a wash order", () => {
  const order = { orderNum: 'XC20268799' };
  const refused = { msg: '订单不存在' };
  for (const caller of [{}, { user: getDemoUser('partner') }]) {
    expect(washHandlers['Order/orderInfo'](order, caller)).toMatchObject(refused);
    expect(washHandlers['Order/cancelOrder'](order, caller)).toMatchObject(refused);
    expect(washHandlers['Order/OrderList']({ userGuid: 'user-owner', page: '1' }, caller)).toMatchObject({
      order: { count: 0 },
    });
  }
});
