import { type Ref, shallowRef } from 'vue';
import { usePage } from '@/engine/page';
import type { PayWay } from './pay';
import { _showToast } from './tk';
import { _getApi } from './url';
import { userGuid } from './user';

/**
 * Checks whether the wallet covers an amount. `wallet` holds the result for `<PayWays v-model="pay" v-bind="wallet"
 * />`.
 */
export function useWalletCheck(payWay: Ref<PayWay>) {
  const wallet = shallowRef<{ balance?: string; walletIsShort?: boolean }>({});
  let lastRequestId = 0;
  let checkedAmount: number | string | undefined;
  usePage().listen('PAYOK', () => (checkedAmount === undefined ? undefined : checkWallet(checkedAmount)));

  /**
   * Checks whether the wallet covers this amount; call it again when the amount changes. If not, Alipay replaces the
   * wallet.
   */
  async function checkWallet(money: number | string) {
    const requestId = ++lastRequestId;
    checkedAmount = money;
    const reply = await _getApi('Money/walletMoney', { userGuid: userGuid(), money }, { loader: false });
    if (!reply || requestId !== lastRequestId) return undefined;
    if (reply.status !== 200) {
      _showToast(reply.msg, 'middle');
      return undefined;
    }
    // Some replies refuse an amount of 0.
    wallet.value = { balance: reply.mjin, walletIsShort: reply.ispay === 'NO' && Number(money) > 0 };
    if (wallet.value.walletIsShort && payWay.value === 'BAGEPAY') payWay.value = 'ALIPAY';
    return reply;
  }
  return { wallet, checkWallet };
}
