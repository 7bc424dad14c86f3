import { usePage } from '@/engine/page';
import { closeWin } from '@/engine/windows';
import { openInWin } from '@/widget/script/win';
import type { MemberCheckout } from './requests';

/** Where the member lives. */
export interface City { name: string; code: string }
/** The city's place while none has been chosen. */
export const OPEN_CITY = '请选择';
export const NO_CITY = '请选择您的常驻城市';
export const NOTICE = '《Mirelo养车会员服务协议》';

export const openNotice = () => openInWin({ name: 'userMbNotice', page: 'user-mb-notice', title: '会员服务协议' });
export const openWashPackage = (mealGuid: string, city?: City) => openInWin({ name: 'userMb298', page: 'user-mb-298', title: '洗车服务礼包', data: { mealGuid, city } });

const PAUSE_MS = 500;
/** There is one checkout at a time, and it starts anew with each choice. */
export function useCheckoutDoor() {
  const page = usePage();
  let stop = () => {};
  return (data: MemberCheckout) => {
    stop();
    closeWin('userMbPayOrder');
    stop = page.after(PAUSE_MS, () => openInWin({ name: 'userMbPayOrder', page: 'user-mb-pay-order', title: '会员支付', data }));
  };
}
