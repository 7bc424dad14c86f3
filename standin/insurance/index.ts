import { buyingAnswers } from './buying';
import { cardAnswers } from './cards';
import { policyAnswers } from './policies';
import { quoteAnswers } from './quotes';

export const insurance = { ...quoteAnswers, ...buyingAnswers, ...policyAnswers, ...cardAnswers };
