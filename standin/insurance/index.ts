import { buyingHandlers } from './buying';
import { cardHandlers } from './cards';
import { policyHandlers } from './policies';
import { quoteHandlers } from './quotes';

export const insuranceHandlers = { ...quoteHandlers, ...buyingHandlers, ...policyHandlers, ...cardHandlers };
