import type { EtcOrder } from '@/screens/partner/points/requests';
import type { UserService } from '@/widget/script/url';
import type { Answers } from './answers';
import { balance, of, timeText } from './money';
import { accounts } from './world';

const PAGE = 12;
const buyers = ['何静怡', '罗文轩', '欧阳若琳', '谢雨桐', '唐志强', '韩雪', '阿依古丽·买买提', '曾佳慧', '彭浩然'];
const etcOrders: EtcOrder[] = buyers.map((user_name, i) => ({
  create_time: timeText(2.3 + i * 6.7), user_name, tel: `138${27_654_321 + i * 4_321_987}`, money: i % 3 ? '199.00' : '299.00',
}));

/** What a partner has earned in points, and the toll devices that invited users have ordered. */
export const pointAnswers = {
  'Partner/myPoint': ({ page }, { user }) => {
    const rows = of(user, 'points').filter(row => row.evt === 'IN').reverse();
    return { total_point: balance(user, 'points').toString(), list: rows.slice((Number(page) - 1) * PAGE, Number(page) * PAGE).map(({ tip, time, amount }) => ({ tip, time, point: amount })) };
  },
  'Partner/myEtcOrder': (_, { user }) => ({ list: user?.guid === accounts.partner ? etcOrders : [] }),
} satisfies Partial<Answers<UserService>>;
