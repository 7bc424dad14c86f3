import type { StoreInfo } from './goods/requests';

declare module '@/engine/events' {
  interface Events {
    storeinfo: StoreInfo;
    /** The region has no store. */
    storemsg: { storemsg: string };
  }
}
