import { type Ref, shallowRef } from 'vue';
import { usePage } from '@/engine/page';
import type { PayWay } from './pay';
import { _showToast } from './tk';
import { _getApi } from './url';
import { userGuid } from './user';

/** What the wallet holds, and whether it covers an amount: `<PayWays v-model="pay" v-bind="wallet" />`. */
export function useWallet(pay: Ref<PayWay>) {
  const wallet = shallowRef<{ balance?: string; walletIsShort?: boolean }>({});
  let latest = 0;
  let asked: number | string | undefined;
  usePage().listen('PAYOK', () => asked === undefined ? undefined : checkWallet(asked));

  /** Asks for the amount to pay, anew whenever it changes. Settles with the reply. A wallet that is short is no longer chosen. */
  async function checkWallet(money: number | string) {
    const order = ++latest;
    asked = money;
    const reply = await _getApi('', 'Money/walletMoney', { userGuid: userGuid(), money }, 'NO');
    if (!reply || order !== latest) return undefined;
    if (reply.status !== 200) {
      _showToast(reply.msg, 'middle');
      return undefined;
    }
    // Some wallets say that they can't pay 0.
    wallet.value = { balance: reply.mjin, walletIsShort: reply.ispay === 'NO' && Number(money) > 0 };
    if (wallet.value.walletIsShort && pay.value === 'BAGEPAY') pay.value = 'ALIPAY';
    return reply;
  }
  return { wallet, checkWallet };
}
