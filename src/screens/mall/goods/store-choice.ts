import { reactive } from 'vue';
import { usePage } from '@/engine/page';
import { openInWin } from '@/widget/script/win';

const LATER = '30天内提供服务';

/** The store that will serve the goods, as its page answers. */
export function useStoreChoice() {
  const page = usePage();
  const store = reactive({ isChosen: false, id: '', status: undefined as number | undefined, label: '请选择门店' });
  page.listen('storeinfo', ({ businessid, sotrestatus, storeid }) => {
    Object.assign(store, { isChosen: true, id: businessid, status: sotrestatus, label: businessid ? storeid || store.label : LATER });
  });
  page.listen('storemsg', () => { Object.assign(store, { isChosen: true, label: LATER }); });

  const choose = () => openInWin({ name: 'shopInfoChoose', page: 'shop-store-choose', title: '选择门店', data: {} });
  /** Why the goods can't be bought yet; empty when they can. */
  function missing() {
    if (!store.isChosen) return '请选择门店';
    return Number(store.status) === 201 ? '当前城市暂时没有服务商,无法下单' : '';
  }
  return { store, choose, missing };
}
