import { browseAnswers } from './browse';
import { cartAnswers } from './cart';
import { checkoutAnswers } from './checkout';
import { goodsAnswers } from './goods';

export const mallAnswers = { ...browseAnswers, ...cartAnswers, ...checkoutAnswers, ...goodsAnswers };
