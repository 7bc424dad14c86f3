import { usePage } from '@/engine/page';
import { closeWin } from '@/engine/windows';
import { openInWin } from '@/widget/script/win';
import type { MemberCheckout } from './requests';

/** The member's home city. */
export interface City {
  name: string;
  code: string;
}
/** Shown until a city is chosen. */
export const CITY_PLACEHOLDER = '请选择';
export const CITY_MISSING_TEXT = '请选择您的常驻城市';
export const AGREEMENT_TITLE = '《Mirelo养车会员服务协议》';

export const openAgreement = () => openInWin({ name: 'userMbNotice', page: 'user-mb-notice', title: '会员服务协议' });
export const openWashPackage = (mealGuid: string, city?: City) =>
  openInWin({ name: 'userMb298', page: 'user-mb-298', title: '洗车服务礼包', data: { mealGuid, city } });

const REOPEN_DELAY_MS = 500;
/** Opens the checkout, unless the user has gone on to another page. An open one is closed first. */
export function useOpenCheckout() {
  const page = usePage();
  let lastTap = 0;
  return async (data: MemberCheckout) => {
    const tap = ++lastTap;
    closeWin('userMbPayOrder');
    await page.pause(REOPEN_DELAY_MS);
    if (tap === lastTap) openInWin({ name: 'userMbPayOrder', page: 'user-mb-pay-order', title: '会员支付', data });
  };
}
