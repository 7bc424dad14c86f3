import { computed } from 'vue';
import { usePage } from '@/engine/page';
import { useAnswer } from '@/widget/script/answer';
import { userGuid } from '@/widget/script/user';
import { _getApi } from '@/widget/script/url';

/** The user's vehicles. A new one joins them by itself. */
export function useCars() {
  const page = usePage();
  let loader = 'YES';
  const { reply, failed, load, renew } = useAnswer(() => _getApi('', 'Car/carList', { userGuid: userGuid() }, loader));
  const cars = computed(() => reply.value?.status === 200 ? reply.value.list ?? [] : []);
  page.listen('ADDCAR', () => {
    loader = 'NO';
    return renew();
  });
  return { reply, cars, failed, load };
}
