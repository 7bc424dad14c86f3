import { persistentStore } from '@/engine/store';
import type { PayOrderInfo } from '@/widget/script/pay';
import { userGuid } from '@/widget/script/user';

const getStorageKey = (orderNum: string) => `mailAddress/${userGuid()}/${orderNum}`;
/** Keeps where the user has to send the documents for an inspection: the server tells it only with the quote. */
export const keepMailAddress = (orderNum: string, address: PayOrderInfo['mailAddress']) =>
  persistentStore.set(getStorageKey(orderNum), address);
/** The kept address; `undefined` if there is none. */
export const getMailAddress = (orderNum: string) =>
  persistentStore.get<PayOrderInfo['mailAddress'] | ''>(getStorageKey(orderNum)) || undefined;
