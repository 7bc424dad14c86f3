declare module '@/engine/events' {
  interface Events {
    /** "NO" closes the tip on the gift, and that on the mutual aid. */
    islqtankuang: { islqtankuang: 'NO' };
    istankuang: { istankuang: string };
    /** The contract of a dashcam agent was signed, or has to be. */
    signs: { issign: 'yes' | 1 };
  }
}
export {};
