/*
 * Merges the insurance handlers into one object; for equal keys the later spread wins.
 */
import { buyingHandlers } from './buying';
import { policyHandlers } from './policies';
import { protectionCardHandlers } from './protection-cards';
import { quoteHandlers } from './quotes';

export const insuranceHandlers = { ...quoteHandlers, ...buyingHandlers, ...policyHandlers, ...protectionCardHandlers };
