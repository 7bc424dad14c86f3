declare module '@/engine/events' {
  interface Events {
    /** Closes the gift popup on all homes. */
    islqtankuang: { islqtankuang: 'NO' };
    /** "NO" hides the mutual-aid tip, any other value shows it. */
    istankuang: { istankuang: string };
    /** A dashcam agent has signed the contract. */
    signs: { issign: 'yes' | 1 };
  }
}
export {};
