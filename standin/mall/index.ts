/*
 * Joins the handlers of all mall areas into one object; if two share a name, the one spread later
 * wins.
 */
import { browseHandlers } from './browse';
import { cartHandlers } from './cart';
import { checkoutHandlers } from './checkout';
import { goodsHandlers } from './goods';
import { myOrderHandlers } from './my-orders';
import { returnHandlers } from './returns';

export const mallHandlers = {
  ...browseHandlers,
  ...cartHandlers,
  ...checkoutHandlers,
  ...goodsHandlers,
  ...myOrderHandlers,
  ...returnHandlers,
};
