import type { ServiceShop } from './goods/requests';

declare module '@/engine/events' {
  interface Events {
    /** The user's choice of a shop that installs the goods. */
    storeinfo: ServiceShop;
  }
}
