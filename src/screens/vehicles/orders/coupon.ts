import { ref } from 'vue';
import { usePage } from '@/engine/page';
import { closeWin } from '@/engine/windows';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';
import { openInWin } from '@/widget/script/win';

/** The coupon that a paying page takes: how many there are, and the chosen one's guid. `before` was chosen when the page was open the last time. */
export function useTypedCoupon(type: 'WZ' | 'NS', chosen: (guid: string) => unknown, before = '') {
  const page = usePage();
  const usable = ref(0);
  const guid = ref(before);
  void _getApi(reply => { if (reply.status === 200) usable.value = reply.coupon_num; }, 'My/getTypeCouponCount', { userGuid: userGuid(), type }, 'NO');
  page.answer('callbackCoupon', (picked: string) => {
    closeWin('carUseCoupon');
    guid.value = picked;
    chosen(picked);
  });
  const choose = () => openInWin({ name: 'carUseCoupon', page: 'car-use-coupon', title: '优惠券', data: { winName: page.winName, frameName: page.frameName } });
  return { usable, guid, choose };
}
