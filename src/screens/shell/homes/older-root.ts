import { ref } from 'vue';
import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';
import { store } from '@/engine/store';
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
  const merchant = ref<{ logo: string; name: string }>();
  const cityName = ref(store.get('shop_city') ?? '');

  async function headerchange() {
    const reply = await _getApi('', 'Custom/leader_is_bus', { user_guid: userGuid() }, 'NO');
    if (!reply) return;
    const { logo, storename } = reply.leader_is_bus === 'YES' && reply.bus_logo || {};
    merchant.value = storename ? { logo: imgBuisnessPath + logo, name: storename.length > LONGEST ? `${storename.slice(0, LONGEST)}...` : storename } : undefined;
  }
  page.listen('headerchange', headerchange);
  page.listen('changeCity', change => { cityName.value = change.cityName; });

  const { _dataChooseCity } = usePickers();
  async function openCity() {
    const city = await _dataChooseCity();
    if (city) sendEvent('changeCity', { cityName: city.name });
  }
  return { merchant, cityName, headerchange, openCity };
}
