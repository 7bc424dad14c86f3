import { whenLoggedIn } from './tk';
import { openUnder } from './win';

/** Opens the page of goods for a user who is logged in. `acId` is the activity in which they are sold. */
export const openGoods = (goods: { pro_guid: string }, acId = '') => whenLoggedIn(() => openUnder('win-noheader', { name: 'shopInfo', title: '', page: 'shop-info', data: { ...goods, ac_id: acId } }));

/** A purchase of the mall, as `checkout` knows it: goods with version and number, in whatever order they lie in the cart. */
export const goodsBought = (goods: { pro_name: string; specs_name: string; num: number }[]): ['SHOP', ...string[]] =>
  ['SHOP', ...goods.map(one => `${one.pro_name}/${one.specs_name}/${one.num}`).sort()];
