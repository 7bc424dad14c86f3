import { computed, ref } from 'vue';
import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';
import { useAnswer } from '@/widget/script/answer';
import { chosenCity } from '@/widget/script/around';
import { usePickers } from '@/widget/script/pickers';
import { userGuid } from '@/widget/script/user';
import { _getApi, imgBuisnessPath } from '@/widget/script/url';

/** Pages of the dashcam that the map home opens over its window. */
export const overlays = ['vtl-index-frame', 'vtl-index-jrxx', 'vtl-index-mlfws', 'vtl-index-application', 'vtl-index-stopcar', 'vtl-index-openbig'];

const LONGEST = 5;

/**
 * What the two older home windows have in common: the merchant and the city in their header. What serves the whole
 * app stays with the start page.
 */
export function useOlderRoot() {
  const page = usePage();
  const cityName = ref(chosenCity());

  const { reply, load: headerchange } = useAnswer(() => _getApi('', 'Custom/leader_is_bus', { user_guid: userGuid() }, 'NO'));
  const merchant = computed(() => {
    const { logo, storename } = reply.value?.leader_is_bus === 'YES' && reply.value.bus_logo || {};
    return storename ? { logo: imgBuisnessPath + logo, name: storename.length > LONGEST ? `${storename.slice(0, LONGEST)}...` : storename } : undefined;
  });
  page.listen('headerchange', headerchange);
  page.listen('changeCity', change => { cityName.value = change.cityName; });

  const { _dataChooseCity } = usePickers();
  async function openCity() {
    const city = await _dataChooseCity();
    if (city) sendEvent('changeCity', { cityName: city.name });
  }
  return { merchant, cityName, headerchange, openCity };
}
