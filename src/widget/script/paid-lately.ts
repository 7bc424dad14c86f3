import { shallowRef } from 'vue';
import { sha256 } from '@/engine/digest';
import { owned } from '@/engine/store';
import { readAllAgain } from './reading';
import { userGuid } from './user';

/**
 * Alipay and WeChat say at once that something is paid, but the user service may hear of it a little later.
 * Until then no page says the contrary, and nobody pays the same again without being asked.
 */
const LATELY_MS = 5 * 60_000;
/** When pages read again what the service may know by then. */
const KNOWN_MS = [5000, 20_000];

/** What is bought, whatever it costs: its kind, then the goods, or the car, card or account that they are for. */
export type Bought = [kind: string, ...what: (string | number)[]];
/** Stands for what is bought, which can name cars and cards. */
export const purchaseOf = (bought: Bought) => sha256(bought.join('\n'));

interface Payment { kind: string; purchase: string; orderNum: string; at: number }
const place = () => `paidLately/${userGuid()}`;
const noted = shallowRef(0);
const lately = () => noted.value >= 0 ? (owned.get<Payment[]>(place()) ?? []).filter(({ at }) => Math.abs(Date.now() - at) < LATELY_MS) : [];

/** A partner has taken the money for this. */
export function notePaid(bought: Bought, orderNum = '') {
  const payment = { kind: bought[0], purchase: purchaseOf(bought), orderNum, at: Date.now() };
  owned.set(place(), [...lately(), payment]);
  noted.value++;
  for (const ms of KNOWN_MS) setTimeout(() => { if (lately().some(({ at }) => at === payment.at)) readAllAgain(); }, ms);
}

/** Whether a partner has just taken money for this, or for anything of the kind: then a service that knows nothing of it may only be late. */
export const wasPaidLately = (...bought: Bought) => lately().some(({ kind, purchase }) => bought.length > 1 ? purchase === purchaseOf(bought) : kind === bought[0]);
export const orderWasPaidLately = (orderNum?: string) => Boolean(orderNum) && lately().some(one => one.orderNum === orderNum);
