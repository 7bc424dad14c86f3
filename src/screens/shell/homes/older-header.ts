import { computed, ref } from 'vue';
import { usePage } from '@/engine/page';
import { getLastCity } from '@/widget/script/nearby';
import { useHomeCityPicker } from '@/widget/script/pickers';
import { useReply } from '@/widget/script/reply';
import { _getApi, imgBuisnessPath } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';

const MAX_NAME_LENGTH = 5;

/**
 * Shared by the two older home windows: merchant and city in the header. App-wide services run in the start page only.
 */
export function useMerchantAndCity() {
  const page = usePage();
  const cityName = ref(getLastCity());

  const { reply, load } = useReply(() => _getApi('Custom/leader_is_bus', { user_guid: userGuid() }, { loader: false }));
  const merchant = computed(() => {
    const { logo, storename } = (reply.value?.leader_is_bus === 'YES' && reply.value.bus_logo) || {};
    if (!storename) return undefined;
    const name = storename.length > MAX_NAME_LENGTH ? `${storename.slice(0, MAX_NAME_LENGTH)}...` : storename;
    return { logo: imgBuisnessPath + logo, name };
  });
  page.listen('headerchange', load);
  page.listen('changeCity', change => {
    cityName.value = change.cityName;
  });

  return { merchant, cityName, openCity: useHomeCityPicker() };
}
