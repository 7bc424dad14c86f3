import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from '../answers';
import { accounts, table, type User, users } from '../world';
import { goodsOf, pictureOf, STORE_GOODS, version } from './catalogue';
import { mostOf, whyNot } from './goods';

export interface CartEntry {
  id: string;
  user: string;
  goods: string;
  /** The options, as `version` takes them. */
  choice: string;
  num: number;
  /** The flash sale that they come from. */
  activity: string;
  /** Made for buying at once: the cart doesn't show it. */
  isAtOnce?: boolean;
  /** It has been paid for. */
  isPaid?: boolean;
}
const entry = (id: number, goods: string, choice: string, num: number, more: Partial<CartEntry> = {}): CartEntry => ({ id: `cart-${id}`, user: accounts.owner, goods, choice, num, activity: '', ...more });
export const cart = table(() => [
  entry(1, 'goods-oil', '0-0,1-0', 1),
  entry(2, 'goods-towel', '', 2),
  entry(3, 'goods-holder', '', 3),
  entry(4, 'goods-wax', '', 1),
  entry(5, STORE_GOODS, '', 1, { isAtOnce: true }),
  entry(6, 'goods-import-oil', '', 1, { isAtOnce: true }),
]);
let lastId = 100;

const shown = (user?: User) => cart.filter(row => row.user === user?.guid && !row.isAtOnce && !row.isPaid);

/** A row as it can be ordered now. */
export function lineOf(row: CartEntry) {
  const product = goodsOf(row.goods);
  const user = users.find(({ guid }) => guid === row.user);
  const chosen = product && version(product, row.choice, { user, activity: row.activity });
  return product && chosen ? { product, chosen, refusal: whyNot(product, row.num) } : undefined;
}

const isNumber = (num: string) => /^[1-9]\d{0,3}$/.test(num);

export const cartAnswers = {
  'Shop/getShopNum': (_, { user }) => ({ data: shown(user).reduce((sum, { num }) => sum + num, 0) }),
  'Shop/shopCart': (_, { user }) => ({
    shop_info: shown(user).flatMap(row => {
      const line = lineOf(row);
      return line ? [{
        id: row.id, is_buy: line.refusal ? 'NO' as const : 'YES' as const, buy_msg: line.refusal, pic_path: pictureOf(line.product), pro_name: line.product.name, specs_name: line.chosen.name,
        vip_price: line.chosen.own, num: row.num, max_num: mostOf(line.product),
      }] : [];
    }),
  }),
  'Shop/addShop': ({ proGuid, num, specsGuid, sourceid, type }, { user }) => {
    const product = goodsOf(proGuid);
    const choice = specsGuid.split('/')[1] ?? '';
    if (!user) return refuse('请先登录');
    if (!product || !isNumber(num) || !version(product, choice)) return refuse('请选择规格');
    if (product.isForPoints) return refuse('该商品只能用积分兑换');
    const isAtOnce = type === '2';
    const same = isAtOnce ? undefined : shown(user).find(row => row.goods === proGuid && row.choice === choice && row.activity === sourceid);
    const refusal = whyNot(product, Number(num) + (same?.num ?? 0));
    if (refusal) return refuse(refusal);
    const row = same ?? { id: `cart-${++lastId}`, user: user.guid, goods: proGuid, choice, num: 0, activity: sourceid, isAtOnce };
    row.num += Number(num);
    if (!same) cart.unshift(row);
    return { msg: '已加入购物车', data: { shopid: row.id } };
  },
  'Shop/saveShop': ({ id, num }, { user }) => {
    const row = shown(user).find(one => one.id === id);
    if (!row || !isNumber(num)) return refuse('商品已不在购物车');
    const refusal = whyNot(goodsOf(row.goods)!, Number(num));
    if (refusal) return refuse(refusal);
    row.num = Number(num);
    return {};
  },
  'Shop/shopCartDel': ({ id }, { user }) => {
    const gone = shown(user).filter(row => id.split(',').includes(row.id));
    if (!gone.length) return refuse('商品已不在购物车');
    for (const row of gone) cart.splice(cart.indexOf(row), 1);
    return { msg: '删除成功' };
  },
} satisfies Partial<Answers<UserService>>;
