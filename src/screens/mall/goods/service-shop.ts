import { computed, shallowRef } from 'vue';
import { usePage } from '@/engine/page';
import { openInWin } from '@/widget/script/win';
import type { ServiceShop } from './requests';

/** The shop that will install the goods. The user chooses it on another page. */
export function useServiceShop() {
  const serviceShop = shallowRef<ServiceShop>();
  usePage().listen('storeinfo', shop => {
    serviceShop.value = shop;
  });
  const serviceShopLabel = computed(() =>
    serviceShop.value ? serviceShop.value.name || '30天内提供服务' : '请选择门店',
  );

  const chooseServiceShop = () =>
    openInWin({ name: 'shopInfoChoose', page: 'shop-store-choose', title: '选择门店', data: {} });
  /** Why the goods can't be bought yet; empty if they can. */
  function getServiceShopError() {
    if (!serviceShop.value) return '请选择门店';
    return serviceShop.value.isOutOfReach ? '当前城市暂时没有服务商,无法下单' : '';
  }
  return { serviceShop, serviceShopLabel, chooseServiceShop, getServiceShopError };
}
