import { afterSaleAnswers } from './after-sales';
import { browseAnswers } from './browse';
import { cartAnswers } from './cart';
import { checkoutAnswers } from './checkout';
import { goodsAnswers } from './goods';
import { receivedAnswers } from './received';

export const mallAnswers = { ...afterSaleAnswers, ...browseAnswers, ...cartAnswers, ...checkoutAnswers, ...goodsAnswers, ...receivedAnswers };
