import { computed } from 'vue';
import { useAnswer } from '@/widget/script/answer';
import { userGuid } from '@/widget/script/user';
import { _getApi } from '@/widget/script/url';

/** The user's vehicles. */
export function useCars() {
  const { reply, failed, load } = useAnswer(() => _getApi('', 'Car/carList', { userGuid: userGuid() }, 'YES'));
  const cars = computed(() => reply.value?.status === 200 ? reply.value.list ?? [] : []);
  /** What the server says in place of vehicles, if it says anything. Missing while nobody knows whether there are any. */
  const none = computed(() => reply.value?.msg || (reply.value && !failed.value ? '' : undefined));
  return { reply, cars, none, failed, load };
}
