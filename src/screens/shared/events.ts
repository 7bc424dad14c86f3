/** The chosen region: province, city, district, street, and all joined in `key1`. `key2`: the city's code. */
export interface RegionPickEvent {
  key1: string;
  key2?: string;
  pvl: string;
  cvl: string;
  avl: string;
  svl: string;
}
/** The region pickers' answers. */
export interface RegionEvents {
  cityname: RegionPickEvent;
  cityname0: RegionPickEvent;
  citylist01: RegionPickEvent;
  citylist02: RegionPickEvent;
  citylist03: RegionPickEvent;
}

declare module '@/engine/events' {
  interface Events extends RegionEvents {}
}
