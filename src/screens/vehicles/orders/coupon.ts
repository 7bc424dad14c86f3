import { computed, ref } from 'vue';
import { usePage } from '@/engine/page';
import { closeWin } from '@/engine/windows';
import { useAnswer } from '@/widget/script/answer';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';
import { openInWin } from '@/widget/script/win';

/** The coupon that a paying page takes: how many there are, and the chosen one's guid. `before` was chosen when the page was open the last time. */
export function useTypedCoupon(type: 'WZ' | 'NS', chosen: (guid: string) => unknown, before = '') {
  const page = usePage();
  const guid = ref(before);
  const { reply } = useAnswer(() => _getApi('', 'My/getTypeCouponCount', { userGuid: userGuid(), type }, 'NO'));
  const usable = computed(() => reply.value?.coupon_num ?? '--');
  page.answer('callbackCoupon', (picked: string) => {
    closeWin('carUseCoupon');
    guid.value = picked;
    chosen(picked);
  });
  const choose = () => openInWin({ name: 'carUseCoupon', page: 'car-use-coupon', title: '优惠券', data: { winName: page.winName, frameName: page.frameName } });
  return { usable, guid, choose };
}
