import type { ParamsOf } from '@/engine/windows';
import index from '@/widget/index.vue';
import '@/widget/pages.css';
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

/** All pages by name. */
export const pages = {
  /** Part of the first bundle. */
  index: async () => ({ default: index }),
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

type PageParams = ParamsOf<typeof pages>;
declare module '@/engine/windows' {
  interface ParamsByPage extends PageParams {}
}
