import { computed, watch } from 'vue';
import { usePage } from '@/engine/page';
import { useOkReply } from './reply';
import { hasValue } from './text-if-any';
import { _getApi } from './url';
import { userGuid } from './user';

/**
 * Asks the server whether the wallet covers an amount, as soon as the amount is known and whenever it changes. `wallet`
 * holds the result for `<PayWays v-model="payWay" v-bind="wallet" />`. Call it below all that `getAmount` reads.
 */
export function useWalletCheck(getAmount: () => number | string | undefined) {
  const isAmountKnown = () => hasValue(getAmount());
  const { okReply, load } = useOkReply(
    async () => {
      const money = getAmount();
      if (!isAmountKnown()) return undefined;
      const reply = await _getApi('Money/walletMoney', { userGuid: userGuid(), money: money! }, { loader: false });
      return reply && Object.assign(reply, { isFree: Number(money) === 0 });
    },
    { position: 'middle' },
  );
  const loadIfAmountKnown = () => (isAmountKnown() ? load() : undefined);
  watch(getAmount, loadIfAmountKnown);
  usePage().listen('PAYOK', loadIfAmountKnown);

  const wallet = computed(() => {
    if (!okReply.value) return {};
    const { mjin, ispay, isPay, isFree } = okReply.value;
    // Some replies refuse an amount of 0.
    return { balance: mjin, walletIsShort: (ispay || isPay) === 'NO' && !isFree };
  });
  return { wallet, redPacketBalance: computed(() => okReply.value?.bamboo) };
}
