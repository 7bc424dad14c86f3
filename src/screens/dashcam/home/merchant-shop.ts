import { shallowRef } from 'vue';
import { confirmAndDial } from '@/engine/device';
import { startNavigation } from '@/engine/modules/map/navigation';
import { usePage } from '@/engine/page';
import type { MerchantShop } from '@/widget/requests';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';

/** The shop of the user's merchant, if any. */
export function useMerchantShop() {
  const page = usePage();
  const shop = shallowRef<Partial<MerchantShop>>();
  page.listen('headerchange', async () => {
    const reply = await _getApi('Custom/leader_is_bus', { user_guid: userGuid() }, { loader: false });
    shop.value = reply?.leader_is_bus === 'YES' ? reply.bus_logo : undefined;
  });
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
