import { chooseButton, showAlert } from '@/engine/dialogs';
import { persistentStore } from '@/engine/store';
import { getPaidOrders, hashThing, isRecent, isRemembered, wasOrderPaidLately } from './recent-payments';
import type { Thing, ThingKind } from './things';
import { getUnconfirmedPaymentStore } from './unconfirmed-payments';
import { userGuid } from './user';

const ask = async (text: string, yes: string) => (await chooseButton(text, { buttons: [yes, '取消'] })) === 0;
const PREVIOUS_ORDER = '上一笔订单';
const MAYBE_PAID = '可能已经付款，还没有收到结果';
const confirmNextOrder = (reason: string) => ask(`${reason}。确定重新下单并付款？`, '重新下单');
export const confirmNewOrder = () => confirmNextOrder(PREVIOUS_ORDER + MAYBE_PAID);
/** Asks before an order is paid that costs more than the page has shown. */
export const confirmHigherPrice = (price: number | string) => ask(`价格有变动，现在需支付${price}元。`, '继续支付');

interface EarlierPayment {
  id: string;
  confirm: () => Promise<boolean>;
}
/** The authority still lists these things as open for days after they were paid. */
const SLOW_KINDS = new Set<ThingKind>(['violation', 'inspection']);
/**
 * Finds the last week's payments for any of these things or for the order itself, also those without a known result. If
 * `orderNum` is '', the order is new: then a successful payment counts only while the service may not know of it, except
 * for `SLOW_KINDS`. For an existing order all count, as a later order may have paid for the same things.
 */
function findEarlierPayments(things: Thing[], orderNum: string): EarlierPayment[] {
  const hashes = things.map(hashThing);
  const isEarlier = (payment: { things?: string[] }, paidNum: string) =>
    (orderNum !== '' && paidNum === orderNum) || payment.things?.some(thing => hashes.includes(thing));
  const createQuestion = (paidNum: string, state: string) => () =>
    orderNum
      ? ask(`${paidNum === orderNum ? '这笔订单' : '有相同项目的另一笔订单'}${state}。确定继续支付？`, '继续支付')
      : confirmNextOrder(PREVIOUS_ORDER + state);
  const countsAll = orderNum !== '' || things.some(([kind]) => SLOW_KINDS.has(kind));
  const paidOrders = getPaidOrders().filter(one => isEarlier(one, one.orderNum) && (countsAll || isRecent(one)));
  const unconfirmedPayments = Object.entries(getUnconfirmedPaymentStore().readAll()).filter(
    ([paidNum, one]) => one && isRemembered(one.at ?? Date.now()) && isEarlier(one, paidNum),
  );
  return [
    ...paidOrders.map(one => ({
      id: String(one.at),
      confirm: isRecent(one)
        ? () => ask('刚刚已支付，结果可能稍后才会显示。确定再付一笔？', '再付一笔')
        : createQuestion(one.orderNum, '已经支付'),
    })),
    ...unconfirmedPayments.map(([paidNum]) => ({ id: paidNum, confirm: createQuestion(paidNum, MAYBE_PAID) })),
  ];
}

/**
 * Asks the user first if any of these things is or may be paid already, on whatever page; false: don't pay. `orderNum`:
 * an existing order; once paid, it is never paid again, although its server may not know it yet. `askedIds` has the
 * payments that the user was asked about before, and gets those of this question.
 */
export async function confirmPurchase(things: Thing[], orderNum = '', askedIds = new Set<string>()) {
  if (wasOrderPaidLately(orderNum)) {
    void showAlert('这笔订单已经支付，结果稍后显示。');
    return false;
  }
  const payments = findEarlierPayments(things, orderNum).filter(({ id }) => !askedIds.has(id));
  if (payments[0] && !(await payments[0].confirm())) return false;
  for (const { id } of payments) askedIds.add(id);
  return true;
}

const getStorageKey = () => `confirmedOrders/${userGuid()}`;
/** The payments that the user was asked about before each order was created. */
type AskedPayments = Partial<Record<string, { at: number; paymentIds: string[] }>>;
const readAskedPayments = () => persistentStore.get<AskedPayments>(getStorageKey()) ?? {};
/** Remembers that the user was asked before this order was created, so that its own payment doesn't ask again. */
export function rememberAskedPayments(orderNum: string, things: Thing[]) {
  const paymentIds = findEarlierPayments(things, orderNum).flatMap(({ id }) => (id === orderNum ? [] : [id]));
  if (!paymentIds.length) return;
  const youngOrders = Object.entries(readAskedPayments()).filter(([, order]) => order && isRemembered(order.at));
  persistentStore.set(getStorageKey(), {
    ...Object.fromEntries(youngOrders),
    [orderNum]: { at: Date.now(), paymentIds },
  });
}
export const getAskedPaymentIds = (orderNum = '') => new Set(readAskedPayments()[orderNum]?.paymentIds);
