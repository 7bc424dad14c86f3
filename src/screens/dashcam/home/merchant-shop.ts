import { computed } from 'vue';
import { confirmAndDial } from '@/engine/device';
import { startNavigation } from '@/engine/modules/map/navigation';
import { usePage } from '@/engine/page';
import { useReply } from '@/widget/script/reply';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';

/** The shop of the user's merchant, if any. */
export function useMerchantShop() {
  const page = usePage();
  const { reply, load } = useReply(() => _getApi('Custom/leader_is_bus', { user_guid: userGuid() }, { loader: false }));
  const shop = computed(() => (reply.value?.leader_is_bus === 'YES' ? reply.value.bus_logo : undefined));
  page.listen('headerchange', load);
  let userPosition: { lon?: number; lat?: number } = {};
  page.listen('eye_loaction', newPosition => {
    userPosition = newPosition;
  });

  return {
    shop,
    callShop() {
      if (shop.value?.tel) return confirmAndDial(shop.value.tel);
    },
    navigateToShop() {
      const { lon, lat } = userPosition;
      const { lon: lng, lat: shopLat, storename: name, addr: address } = shop.value ?? {};
      return startNavigation(
        { lat: Number(shopLat), lng: Number(lng), name, address },
        { from: lon && lat ? { lng: lon, lat } : undefined, isThrottled: true },
      );
    },
  };
}
