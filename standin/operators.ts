/** Applications to run the business in a region (运营商). */
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from './handlers';
import { prepareBill } from './money';
import { createResettableRows } from './world';

const levels: Record<string, { name: string; fee: number }> = {
  1: { name: '城市运营商申请', fee: 9800 },
  2: { name: '区县运营商申请', fee: 4980 },
  3: { name: '社区运营商申请', fee: 1980 },
};
/** Regions that have an operator (运营商). */
export const operators = createResettableRows<{ user: string; type: string; region: string }>(() => [
  { user: 'user-owner', type: '1', region: '四川省成都市' },
]);

export const operatorHandlers = {
  'Yangc/createOperatorApplyOrder': ({ type, pay_type, province, city, district, street }, { user }) => {
    const level = levels[type];
    const region = [province, city, district, street].join('');
    if (!user) return refuse('请先登录');
    if (!level || !province || region.includes('请选择')) return refuse('请选择地区');
    if (operators.some(one => one.type === type && one.region === region)) return refuse('该地区已有运营商');
    const bill = prepareBill(
      user,
      {
        amount: level.fee,
        name: level.name,
        goodsCode: 'YYS',
        onPaid() {
          operators.push({ user: user.guid, type, region });
        },
      },
      pay_type,
    );
    return 'orderNum' in bill ? { data: { order_info: bill.order_info, goods: bill.goods } } : bill;
  },
} satisfies Partial<Handlers<UserService>>;
