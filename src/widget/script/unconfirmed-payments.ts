import type { OrderSummary } from '@/engine/modules/payment';
import { persistentStore } from '@/engine/store';
import type { PayOrderInfo, PayWay } from './pay-ways';
import { userGuid } from './user';

/** An unpaid order, and the method by which it may have been paid after all. */
export interface UnpaidOrder {
  order: PayOrderInfo;
  maybePaidBy?: PayWay;
  summary?: OrderSummary;
  /** Costs nothing, and waits for the wallet's password. */
  awaitsPassword?: true;
}
export type UnconfirmedPayment = UnpaidOrder & {
  /** Hashes of what was bought. The user is asked before paying for one of them again. */
  things?: string[];
  at?: number;
  /** How the report to the provider ended: the user service may not have passed on what it `refused`. */
  report?: 'unanswered' | 'refused';
};

/**
 * Payments without a known result, by order number, or by what was bought if the order has no number. They survive
 * restarts and logouts and belong to the user who started them.
 */
export function getUnconfirmedPaymentStore() {
  const storageKey = `unsureOrders/${userGuid()}`;
  const readAll = () => persistentStore.get<Partial<Record<string, UnconfirmedPayment>>>(storageKey) ?? {};
  return {
    readAll,
    write: (orderNum: string, payment?: UnconfirmedPayment) =>
      persistentStore.set(storageKey, { ...readAll(), [orderNum]: payment }),
  };
}
