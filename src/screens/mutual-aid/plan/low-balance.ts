import { watch } from 'vue';
import { sendEvent } from '@/engine/events';
import { useReply } from '@/widget/script/reply';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';

/** Tells the plan's tabs whether a balance is low; returns a function that checks again. */
export function useLowBalanceCheck(index: 1 | 2) {
  const { reply, load } = useReply(() => _getApi('repair/is_low_one', { user_guid: userGuid() }, { loader: false }));
  watch(reply, newReply => {
    if (newReply?.is_low_one) sendEvent('is_low_one', { is_low_one: newReply.is_low_one, index });
  });
  return load;
}
