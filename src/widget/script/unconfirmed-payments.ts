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
/** `things`: hashes of what was bought. The user is asked before paying for one of them again. */
type UnconfirmedPayment = UnpaidOrder & { things?: string[]; at?: number };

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
