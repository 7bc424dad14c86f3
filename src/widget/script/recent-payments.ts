import { computed, shallowRef, watch } from 'vue';
import { sha256 } from '@/engine/digest';
import { persistentStore } from '@/engine/store';
import { refreshAllPages } from './auto-refresh';
import { hasValue } from './text-if-any';
import type { Thing, ThingKind } from './things';
import { userGuid } from './user';

/**
 * How long a payment counts as recent: the user service may learn of it later than Alipay or WeChat. Until then pages
 * show it as paid, and paying again asks first.
 */
const RECENT_MS = 5 * 60_000;
/** Delays before pages reload after a payment. */
const RELOAD_DELAYS_MS = [5000, 20_000];

/**
 * How long payments are remembered, so that no older order pays for the same things unasked. By then the services know
 * of each payment, and the next bill may be due.
 */
const REMEMBERED_MS = 7 * 24 * 60 * 60_000;
const isYoungerThan = (at: number, ms: number) => Math.abs(Date.now() - at) < ms;
export const isRemembered = (at: number) => isYoungerThan(at, REMEMBERED_MS);

/** The thing as it is stored, without number plates or card numbers. */
export const hashThing = (thing: Thing) => `${thing[0]}:${sha256(thing.join('\n'))}`;

interface PaidOrder {
  /** Hashes of what was paid; missing if an older version of the app stored it. */
  things?: string[];
  orderNum: string;
  at: number;
  /** The service knows of the payment, as of all from the wallet. */
  isKnown?: boolean;
}
const getStorageKey = (payerGuid: string) => `paidLately/${payerGuid}`;
/** Raised at each payment, so that Vue reads the store again. */
const changeCount = shallowRef(0);
const reloadTimers: ReturnType<typeof setTimeout>[] = [];
export const getPaidOrders = (payerGuid = userGuid()) =>
  changeCount.value >= 0
    ? (persistentStore.get<PaidOrder[]>(getStorageKey(payerGuid)) ?? []).filter(({ at }) => isRemembered(at))
    : [];
/** Whether the service may not know of the payment yet. */
export const isRecent = ({ at, isKnown }: PaidOrder) => !isKnown && isYoungerThan(at, RECENT_MS);
const getRecentPayments = () => getPaidOrders().filter(isRecent);

/** Records a payment, given the hashes of what was paid, for the user who has paid. */
export function rememberPaidOrder(order: Omit<PaidOrder, 'at'>, payerGuid = userGuid()) {
  const paidOrder = { ...order, at: Date.now() };
  persistentStore.set(getStorageKey(payerGuid), [...getPaidOrders(payerGuid), paidOrder]);
  changeCount.value++;
  return paidOrder;
}
/** After a refund, what the order paid for counts as unpaid. The order itself stays paid, so that another try asks. */
export function forgetPaidThings(orderNum: string) {
  const paidOrders = getPaidOrders();
  if (!paidOrders.some(one => one.orderNum === orderNum && one.things?.length)) return;
  persistentStore.set(
    getStorageKey(userGuid()),
    paidOrders.map(one => (one.orderNum === orderNum ? { ...one, things: [] } : one)),
  );
  changeCount.value++;
}
/** Records a payment by Alipay or WeChat, and reloads all pages a few seconds later, when the server may know of it. */
export function recordPayment(things: string[], orderNum: string, payerGuid: string) {
  const payment = rememberPaidOrder({ things, orderNum }, payerGuid);
  reloadTimers.push(
    ...RELOAD_DELAYS_MS.map(ms =>
      setTimeout(() => {
        if (getRecentPayments().some(({ at }) => at === payment.at)) refreshAllPages();
      }, ms),
    ),
  );
}
export const cancelPaymentReloads = () => reloadTimers.splice(0).forEach(clearTimeout);

/**
 * Whether this thing (for a kind alone: anything of that kind) was paid by Alipay or WeChat in the last 5 minutes. The
 * service may not know yet. Wallet payments don't count: it knows them at once.
 */
export const wasPaidLately = (...thing: Thing | [kind: ThingKind]) =>
  getRecentPayments().some(({ things = [] }) =>
    things.some(paid => (thing.length > 1 ? paid === hashThing(thing as Thing) : paid.startsWith(`${thing[0]}:`))),
  );
/** Whether this thing was paid in the last week, whatever the way to pay. */
export const wasPaidThisWeek = (thing: Thing) => {
  const hash = hashThing(thing);
  return getPaidOrders().some(({ things }) => things?.includes(hash));
};
export const wasOrderPaidLately = (orderNum?: string) =>
  Boolean(orderNum) && getRecentPayments().some(one => one.orderNum === orderNum);

const getValueKey = (thing: Thing) => `beforePayment/${userGuid()}/${hashThing(thing)}`;
/** After a payment: remembers the balance or date from before it. */
export function rememberValueBeforePayment(thing: Thing, valueBeforePayment?: string | number) {
  persistentStore.set(getValueKey(thing), valueBeforePayment);
  changeCount.value++;
}
/** Whether this is still the value from before a recent payment. */
export function isValueBeforePayment(thing: Thing, value?: string | number) {
  if (!hasValue(value) || !wasPaidLately(...thing)) return false;
  const oldValue = persistentStore.get<string | number>(getValueKey(thing));
  return oldValue !== undefined && (String(value) === String(oldValue) || Number(value) === Number(oldValue));
}
/**
 * Whether the balance in the page's latest reply still lacks a recent payment. Any other balance proves that the money
 * has come. The old one is then forgotten, as the balance may fall back to it when the money is spent.
 */
export function useMissingPayment(thing: Thing, getBalance: () => string | number | undefined) {
  const isMissing = computed(() => isValueBeforePayment(thing, getBalance()));
  watch(
    getBalance,
    balance => {
      if (hasValue(balance) && !isMissing.value) persistentStore.remove(getValueKey(thing));
    },
    { immediate: true },
  );
  return isMissing;
}
