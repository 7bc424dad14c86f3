import type { Thing } from './things';
import { openWhenLoggedIn } from './tk';
import { createWindow } from './win';

/** Opens a product's page, after a login if needed. `acId` is the promotion that sells it. */
export const openGoods = (goods: { pro_guid: string }, acId = '') =>
  openWhenLoggedIn(
    createWindow('win-noheader', { name: 'shopInfo', title: '', page: 'shop-info', data: { ...goods, ac_id: acId } }),
  );

export const toThings = (goods: { pro_name: string; specs_name: string }[]): Thing[] =>
  goods.map(({ pro_name, specs_name }) => ['goods', pro_name, specs_name]);
