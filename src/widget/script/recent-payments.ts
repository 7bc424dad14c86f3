import { shallowRef } from 'vue';
import { sha256 } from '@/engine/digest';
import { persistentStore } from '@/engine/store';
import { refreshAllPages } from './auto-refresh';
import { userGuid } from './user';

/**
 * How long a payment counts as recent: the user service may learn of it later than Alipay or WeChat. Until then pages
 * show it as paid, and paying again asks first.
 */
const RECENT_MS = 5 * 60_000;
/** Delays before pages reload after a payment. */
const RELOAD_DELAYS_MS = [5000, 20_000];

/** Identifies a purchase without its price: the kind, then the goods or the car, card or account. */
export type PurchaseKey = [kind: string, ...what: (string | number)[]];
/** Identifies a purchase without storing number plates or card numbers. */
export const hashPurchase = (purchaseKey: PurchaseKey) => sha256(purchaseKey.join('\n'));

interface Payment {
  kind: string;
  purchase: string;
  orderNum: string;
  at: number;
}
const getStorageKey = () => `paidLately/${userGuid()}`;
/** Raised at each payment, so that Vue reads the store again. */
const changeCount = shallowRef(0);
const reloadTimers: ReturnType<typeof setTimeout>[] = [];
const getRecentPayments = () =>
  changeCount.value >= 0
    ? (persistentStore.get<Payment[]>(getStorageKey()) ?? []).filter(({ at }) => Math.abs(Date.now() - at) < RECENT_MS)
    : [];

/** Records a payment by Alipay or WeChat, and reloads all pages a few seconds later, when the server may know of it. */
export function recordPayment(purchaseKey: PurchaseKey, orderNum = '') {
  const payment = { kind: purchaseKey[0], purchase: hashPurchase(purchaseKey), orderNum, at: Date.now() };
  persistentStore.set(getStorageKey(), [...getRecentPayments(), payment]);
  changeCount.value++;
  reloadTimers.push(
    ...RELOAD_DELAYS_MS.map(ms =>
      setTimeout(() => {
        if (getRecentPayments().some(({ at }) => at === payment.at)) refreshAllPages();
      }, ms),
    ),
  );
}
export const cancelReloads = () => reloadTimers.splice(0).forEach(clearTimeout);

/** Whether a payment was for this purchase; for a key with only a kind, for anything of that kind. */
export const isPaymentFor = (
  { kind, purchase }: Partial<Pick<Payment, 'kind' | 'purchase'>>,
  purchaseKey: PurchaseKey,
) => (purchaseKey.length > 1 ? purchase === hashPurchase(purchaseKey) : kind === purchaseKey[0]);
/**
 * Whether this purchase (for a key with only a kind: anything of that kind) was paid by Alipay or WeChat in the last 5
 * minutes. The service may not know yet. Wallet payments don't count: it knows them at once.
 */
export const wasPaidLately = (...purchaseKey: PurchaseKey) =>
  getRecentPayments().some(payment => isPaymentFor(payment, purchaseKey));
export const wasOrderPaidLately = (orderNum?: string) =>
  Boolean(orderNum) && getRecentPayments().some(one => one.orderNum === orderNum);

const getValueKey = (purchaseKey: PurchaseKey) => `beforePayment/${userGuid()}/${hashPurchase(purchaseKey)}`;
/** After a payment: remembers the balance or date from before it. */
export function rememberOldValue(purchaseKey: PurchaseKey, valueBeforePayment?: string | number) {
  persistentStore.set(getValueKey(purchaseKey), valueBeforePayment);
  changeCount.value++;
}
/** Whether the server still returns the value from before a recent payment. */
export function isOldValue(purchaseKey: PurchaseKey, value?: string | number) {
  if (!wasPaidLately(...purchaseKey)) return false;
  const oldValue = persistentStore.get<string | number>(getValueKey(purchaseKey));
  return String(value) === String(oldValue) || Number(value) === Number(oldValue);
}
