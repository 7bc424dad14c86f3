import type { RegionPickEvent } from './regions';

declare module '@/engine/events' {
  /** The region pickers' answers. */
  interface Events {
    cityname: RegionPickEvent;
    cityname0: RegionPickEvent;
    citylist01: RegionPickEvent;
    citylist02: RegionPickEvent;
    citylist03: RegionPickEvent;
  }
}
