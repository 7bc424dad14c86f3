/** A partner's points, and the ETC devices that invited users have ordered. */
import type { EtcOrder } from '@/screens/partner/points/requests';
import type { UserService } from '@/widget/script/url';
import { type Handlers, slicePage } from './handlers';
import { calculateBalance, getMovements } from './money';
import { getTimeText } from './times';
import { demoGuids } from './world';

const PAGE_SIZE = 12;
const buyers = ['何静怡', '罗文轩', '欧阳若琳', '谢雨桐', '唐志强', '韩雪', '阿依古丽·买买提', '曾佳慧', '彭浩然'];
const etcOrders: EtcOrder[] = buyers.map((user_name, i) => ({
  create_time: getTimeText(2.3 + i * 6.7),
  user_name,
  tel: `138${27_654_321 + i * 4_321_987}`,
  money: i % 3 ? '199.00' : '299.00',
}));

/** A partner's points, and the ETC devices that invited users have ordered. */
export const pointHandlers = {
  'Partner/myPoint': ({ page }, { user }) => {
    const rows = getMovements(user, 'points')
      .filter(row => row.evt === 'IN')
      .reverse();
    return {
      total_point: calculateBalance(user, 'points').toString(),
      list: slicePage(rows, page, PAGE_SIZE).map(({ tip, time, amount }) => ({ tip, time, point: amount })),
    };
  },
  'Partner/myEtcOrder': (_, { user }) => ({ list: user?.guid === demoGuids.partner ? etcOrders : [] }),
} satisfies Partial<Handlers<UserService>>;
