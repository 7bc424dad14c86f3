import type { YesNo } from '@/widget/script/url';

declare module '@/engine/events' {
  interface Events {
    /** Whether a balance is low; `index`: the tab that asked. */
    is_low_one: { is_low_one: YesNo; index: 1 | 2 };
    /** Alipay's signing page was opened. */
    sendsign: { signs: 'yes' };
    /** The user has left a claim's payment page. */
    shuaxin: { sx: 'shuax' };
  }
}
export {};
