/*
 * Lets a paying page pick a coupon in a window of its own. The picker is given the page's window
 * and frame names, and the choice comes back through the exposed `callbackCoupon`.
 */
import { computed, ref } from 'vue';
import { usePage } from '@/engine/page';
import { closeWin } from '@/engine/windows';
import { useReply } from '@/widget/script/reply';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';
import { openInWin } from '@/widget/script/win';
import type { CouponType } from './requests';

/**
 * Coupon choice of a paying page: how many can be used, and the chosen one's guid. `initialGuid`: the earlier choice.
 */
export function useCouponChoice(type: CouponType, onChosen: (guid: string) => unknown, initialGuid = '') {
  const page = usePage();
  const guid = ref(initialGuid);
  const { reply } = useReply(() => _getApi('My/getTypeCouponCount', { userGuid: userGuid(), type }, { loader: false }));
  // Shows '--' until the count arrives; a count of 0 stays 0.
  const couponCount = computed(() => reply.value?.coupon_num ?? '--');
  page.expose('callbackCoupon', (picked: string) => {
    closeWin('carUseCoupon');
    guid.value = picked;
    onChosen(picked);
  });
  // Reads `guid` at each opening, so the picker gets the latest choice.
  const openCouponPicker = () =>
    openInWin({
      name: 'carUseCoupon',
      page: 'car-use-coupon',
      title: '优惠券',
      data: { type, winName: page.winName, frameName: page.frameName, chosen: guid.value },
    });
  return { couponCount, guid, openCouponPicker };
}
