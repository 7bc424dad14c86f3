import { watch } from 'vue';
import { sendEvent } from '@/engine/events';
import { useAnswer } from '@/widget/script/answer';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';

/** Tells the plan's tabs whether a balance is running out. `index` is the tab that has found out. */
export function useLowBalance(index: 1 | 2) {
  const { reply, load } = useAnswer(() => _getApi('', 'repair/is_low_one', { user_guid: userGuid() }, 'NO'));
  watch(reply, told => { if (told?.is_low_one) sendEvent('is_low_one', { is_low_one: told.is_low_one, index }); });
  return load;
}
