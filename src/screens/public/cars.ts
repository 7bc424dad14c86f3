import { computed, shallowRef } from 'vue';
import { usePage } from '@/engine/page';
import { store } from '@/engine/store';
import { _getApi, type LoaderMode, type UserApiReply } from '@/widget/script/url';

/** The user's vehicles. A new one joins them by itself. */
export function useCars() {
  const page = usePage();
  const reply = shallowRef<UserApiReply<'Car/carList'>>();
  const cars = computed(() => reply.value?.status === 200 ? reply.value.list ?? [] : []);

  const load = (mode: LoaderMode) => _getApi(answer => { reply.value = answer; }, 'Car/carList', { userGuid: store.get('userGuid') ?? '' }, mode);
  void load('YES');
  page.listen('ADDCAR', () => load('NO'));
  return { reply, cars };
}
