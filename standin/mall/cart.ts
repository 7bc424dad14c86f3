import type { UserService } from '@/widget/script/url';
import { getServerFailure } from '../failure';
import { type Handlers, refuse } from '../handlers';
import { demoGuids, createResettableRows, type User, users } from '../world';
import { findGoods, getPictureUrl, STORE_GOODS, findVersion } from './catalogue';
import { getMaxQuantity, findRefusalReason } from './goods';
import { orders } from './orders';

export interface CartEntry {
  id: string;
  user: string;
  goods: string;
  /** Chosen options, such as 0-1,1-0 (group-option). */
  choice: string;
  num: number;
  /** Id of the flash sale, or empty. */
  activity: string;
  /** A row for "buy now", hidden from the cart. */
  isBuyNow?: boolean;
  isPaid?: boolean;
}
const createEntry = (
  id: number,
  goods: string,
  choice: string,
  num: number,
  more: Partial<CartEntry> = {},
): CartEntry => ({ id: `cart-${id}`, user: demoGuids.owner, goods, choice, num, activity: '', ...more });
export const cart = createResettableRows(() => [
  createEntry(1, 'goods-oil', '0-0,1-0', 1),
  createEntry(2, 'goods-towel', '', 2),
  createEntry(3, 'goods-holder', '', 3),
  createEntry(4, 'goods-wax', '', 1),
  createEntry(5, STORE_GOODS, '', 1, { isBuyNow: true }),
  createEntry(6, 'goods-import-oil', '', 1, { isBuyNow: true }),
]);
let lastId = 100;

/** Whether an unpaid order has this row. Once it is paid, the row leaves the cart with all its pieces. */
const isOrdered = ({ id }: CartEntry) => orders.some(order => !order.paidAt && order.cartRowIds?.includes(id));
/** Whether the row has left the cart with its unpaid order. */
export const isReserved = (row: CartEntry) => getServerFailure()?.kind === 'reserving' && isOrdered(row);

const getVisibleRows = (user?: User) =>
  cart.filter(row => row.user === user?.guid && !row.isBuyNow && !row.isPaid && !isReserved(row));

/**
 * The goods, the chosen version, and why they can't be bought (else an empty text); `undefined` if goods or version are
 * gone.
 */
export function findCartEntryDetails(row: CartEntry) {
  const product = findGoods(row.goods);
  const user = users.find(({ guid }) => guid === row.user);
  const chosen = product && findVersion(product, row.choice, { user, activity: row.activity });
  return product && chosen ? { product, chosen, refusal: findRefusalReason(product, row.num) } : undefined;
}

export const isQuantity = (num: string) => /^[1-9]\d{0,3}$/.test(num);

export const cartHandlers = {
  'Shop/getShopNum': (_, { user }) => ({ data: getVisibleRows(user).reduce((sum, { num }) => sum + num, 0) }),
  'Shop/shopCart': (_, { user }) => ({
    shop_info: getVisibleRows(user).flatMap(row => {
      const line = findCartEntryDetails(row);
      if (!line) return [];
      return [
        {
          id: row.id,
          is_buy: line.refusal ? ('NO' as const) : ('YES' as const),
          buy_msg: line.refusal,
          pic_path: getPictureUrl(line.product),
          pro_name: line.product.name,
          specs_name: line.chosen.name,
          vip_price: line.chosen.userPrice,
          num: row.num,
          max_num: getMaxQuantity(line.product),
        },
      ];
    }),
  }),
  'Shop/addShop': ({ proGuid, num, specsGuid, sourceid, type }, { user }) => {
    const product = findGoods(proGuid);
    const choice = specsGuid.split('/')[1] ?? '';
    if (!user) return refuse('请先登录');
    if (!product || !isQuantity(num) || !findVersion(product, choice)) return refuse('请选择规格');
    if (product.isForPoints) return refuse('该商品只能用积分兑换');
    const isBuyNow = type === '2';
    const existing = isBuyNow
      ? undefined
      : getVisibleRows(user).find(
          row => row.goods === proGuid && row.choice === choice && row.activity === sourceid && !isOrdered(row),
        );
    const refusal = findRefusalReason(product, Number(num) + (existing?.num ?? 0));
    if (refusal) return refuse(refusal);
    const row = existing ?? {
      id: `cart-${++lastId}`,
      user: user.guid,
      goods: proGuid,
      choice,
      num: 0,
      activity: sourceid,
      isBuyNow,
    };
    row.num += Number(num);
    if (!existing) cart.unshift(row);
    return { msg: '已加入购物车', data: { shopid: row.id } };
  },
  'Shop/saveShop': ({ id, num }, { user }) => {
    const row = getVisibleRows(user).find(one => one.id === id);
    if (!row || !isQuantity(num)) return refuse('商品已不在购物车中');
    const refusal = findRefusalReason(findGoods(row.goods)!, Number(num));
    if (refusal) return refuse(refusal);
    row.num = Number(num);
    return {};
  },
  'Shop/shopCartDel': ({ id }, { user }) => {
    const removedRows = getVisibleRows(user).filter(row => id.split(',').includes(row.id));
    if (!removedRows.length) return refuse('商品已不在购物车中');
    for (const row of removedRows) cart.splice(cart.indexOf(row), 1);
    return { msg: '删除成功' };
  },
} satisfies Partial<Handlers<UserService>>;
