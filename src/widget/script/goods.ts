import { whenLoggedIn } from './tk';
import { openWithHeader } from './win';

/** Opens a product's page, after a login if needed. `acId` is the promotion that sells it. */
export const openGoods = (goods: { pro_guid: string }, acId = '') =>
  whenLoggedIn(() =>
    openWithHeader('win-noheader', { name: 'shopInfo', title: '', page: 'shop-info', data: { ...goods, ac_id: acId } }),
  );

/** Key of a mall purchase for `checkout`: goods, version and quantity, independent of their order. */
export const toPurchaseKey = (
  goods: { pro_name: string; specs_name: string; num: number }[],
): ['SHOP', ...string[]] => ['SHOP', ...goods.map(one => `${one.pro_name}/${one.specs_name}/${one.num}`).sort()];
