declare module '@/engine/events' {
  interface Events {
    /** "NO" closes the tip on the gift, and that on the mutual aid. */
    islqtankuang: { islqtankuang: 'NO' };
    istankuang: { istankuang: string };
    /** A dashcam agent has signed the contract. */
    signs: { issign: 'yes' | 1 };
  }
}
export {};
