import { shallowRef } from 'vue';
import { usePage } from '@/engine/page';
import { useAutoRefresh } from './auto-refresh';
import { _showToast } from './tk';
import { _getApi, type UserApiReply } from './url';
import { userGuid } from './user';

/**
 * Checks whether the wallet covers an amount. `wallet` holds the result for `<PayWays v-model="pay" v-bind="wallet"
 * />`.
 */
export function useWalletCheck() {
  const wallet = shallowRef<{ balance?: string; walletIsShort?: boolean }>({});
  let lastRequestId = 0;
  let checkedAmount: number | string | undefined;
  const requestWallet = () =>
    _getApi('Money/walletMoney', { userGuid: userGuid(), money: checkedAmount! }, { loader: false });
  const { loadVisibly, loadSilently } = useAutoRefresh(
    async () => {
      const requestId = lastRequestId;
      if (checkedAmount !== undefined) showWallet(requestId, await loadSilently(requestWallet));
    },
    { canShow: ({ status }: { status: number }) => status === 200 },
  );
  usePage().listen('PAYOK', () => (checkedAmount === undefined ? undefined : checkWallet(checkedAmount)));

  /** Checks whether the wallet covers this amount; call it again when the amount changes. */
  async function checkWallet(money: number | string) {
    const requestId = ++lastRequestId;
    checkedAmount = money;
    return showWallet(requestId, await loadVisibly(requestWallet));
  }
  function showWallet(requestId: number, reply: UserApiReply<'Money/walletMoney'> | undefined) {
    if (!reply || requestId !== lastRequestId) return undefined;
    if (reply.status !== 200) {
      _showToast(reply.msg, 'middle');
      return undefined;
    }
    // Some replies refuse an amount of 0.
    wallet.value = {
      balance: reply.mjin,
      walletIsShort: (reply.ispay || reply.isPay) === 'NO' && Number(checkedAmount) > 0,
    };
    return reply;
  }
  return { wallet, checkWallet };
}
