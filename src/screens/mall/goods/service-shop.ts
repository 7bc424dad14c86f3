import { reactive } from 'vue';
import { usePage } from '@/engine/page';
import { openInWin } from '@/widget/script/win';

const NO_SHOP_LABEL = '30天内提供服务';

/** The shop that will install the goods. The user chooses it on another page. */
export function useServiceShop() {
  const page = usePage();
  const serviceShop = reactive({
    isChosen: false,
    id: '',
    status: undefined as number | undefined,
    label: '请选择门店',
  });
  page.listen('storeinfo', ({ businessid, sotrestatus, storeid }) => {
    Object.assign(serviceShop, {
      isChosen: true,
      id: businessid,
      status: sotrestatus,
      label: businessid ? storeid || serviceShop.label : NO_SHOP_LABEL,
    });
  });
  page.listen('storemsg', () => {
    Object.assign(serviceShop, { isChosen: true, label: NO_SHOP_LABEL });
  });

  const chooseServiceShop = () =>
    openInWin({ name: 'shopInfoChoose', page: 'shop-store-choose', title: '选择门店', data: {} });
  /** Why the goods can't be bought yet; empty if they can. */
  function getServiceShopError() {
    if (!serviceShop.isChosen) return '请选择门店';
    return Number(serviceShop.status) === 201 ? '当前城市暂时没有服务商,无法下单' : '';
  }
  return { serviceShop, chooseServiceShop, getServiceShopError };
}
