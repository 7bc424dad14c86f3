import { computed } from 'vue';
import { useReply } from '@/widget/script/reply';
import { _getApi, isRefused } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';
import type { BookingMerchant } from './requests';

/** The user's merchant; a reply without `bus_logo` means none. */
export function useMerchant() {
  const answer = useReply(() => _getApi('Custom/leader_is_bus', { user_guid: userGuid() }), {
    canShow: reply => !isRefused(reply),
  });
  const merchant = computed<BookingMerchant | undefined>(() => answer.reply.value?.bus_logo);
  return { ...answer, merchant };
}
