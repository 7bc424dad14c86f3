import { computed } from 'vue';
import { useAnswer } from '@/widget/script/answer';
import { userGuid } from '@/widget/script/user';
import { _getApi } from '@/widget/script/url';

/** The user's vehicles. */
export function useCars() {
  const { reply, failed, load } = useAnswer(() => _getApi('', 'Car/carList', { userGuid: userGuid() }, 'YES', { none: true }));
  const cars = computed(() => reply.value?.status === 200 ? reply.value.list ?? [] : []);
  return { reply, cars, failed, load };
}
