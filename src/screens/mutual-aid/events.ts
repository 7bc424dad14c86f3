declare module '@/engine/events' {
  interface Events {
    /** Whether a balance is low; `index`: the tab that asked. */
    is_low_one: { is_low_one: 'YES' | 'NO'; index: 1 | 2 };
    /** Alipay's signing page was opened. */
    sendsign: { signs: 'yes' };
    shuaxin: { sx: 'shuax' };
  }
}
export {};
