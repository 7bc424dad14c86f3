import type { ParamsOf } from '@/engine/windows';
import index from '@/widget/index.vue';
import { account } from './account/pages';
import { carCare } from './car-care/pages';
import { dashcam } from './dashcam/pages';
import { energy } from './energy/pages';
import { insurance } from './insurance/pages';
import { mall } from './mall/pages';
import { mutualAid } from './mutual-aid/pages';
import { partner } from './partner/pages';
import { promotions } from './promotions/pages';
import { shared } from './shared/pages';
import { shell } from './shell/pages';
import { vehicles } from './vehicles/pages';

/** Every page by the name that others open it with. */
export const pages = {
  /** It comes with the first script. */
  'index': async () => ({ default: index }),
  ...shell,
  ...shared,
  ...vehicles,
  ...account,
  ...carCare,
  ...dashcam,
  ...energy,
  ...insurance,
  ...mall,
  ...mutualAid,
  ...partner,
  ...promotions,
};

type Known = ParamsOf<typeof pages>;
declare module '@/engine/windows' {
  interface PageNames extends Known {}
}
