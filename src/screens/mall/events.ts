import type { ChosenServiceShop } from './goods/requests';

declare module '@/engine/events' {
  interface Events {
    storeinfo: ChosenServiceShop;
    /** The region has no shop. */
    storemsg: { storemsg: string };
  }
}
