declare module '@/engine/events' {
  interface Events {
    /** Whether a balance runs out, and which tab has found out. */
    is_low_one: { is_low_one: 'YES' | 'NO'; index: 1 | 2 };
    /** The automatic payment was signed. */
    sendsign: { signs: 'yes' };
    shuaxin: { sx: 'shuax' };
  }
}
export {};
