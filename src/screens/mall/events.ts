import type { StoreInfo } from './goods/requests';

declare module '@/engine/events' {
  interface Events {
    storeinfo: StoreInfo;
    /** The store is chosen later. */
    storemsg: { storemsg: string };
  }
}
