import { afterSaleHandlers } from './after-sales';
import { browseHandlers } from './browse';
import { cartHandlers } from './cart';
import { checkoutHandlers } from './checkout';
import { goodsHandlers } from './goods';
import { myOrderHandlers } from './my-orders';

export const mallHandlers = { ...afterSaleHandlers, ...browseHandlers, ...cartHandlers, ...checkoutHandlers, ...goodsHandlers, ...myOrderHandlers };
