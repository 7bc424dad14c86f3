import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { openFrame, openWin, type PageName, type Pages, type ParamsOf } from '@/engine/windows';
import { type DataOf, openInWin, pageNamed } from '@/widget/script/win';
import { accountExamples } from './account/examples';
import { carCareExamples } from './car-care/examples';
import { dashcamExamples } from './dashcam/examples';
import { energyExamples } from './energy/examples';
import { insuranceExamples } from './insurance/examples';
import { mallExamples } from './mall/examples';
import { mutualAidExamples } from './mutual-aid/examples';
import { partnerExamples } from './partner/examples';
import { promotionsExamples } from './promotions/examples';
import { sharedExamples } from './shared/examples';
import { shellExamples } from './shell/examples';
import { vehiclesExamples } from './vehicles/examples';

/** How a page is opened to try it alone: in the tests, in the gallery and while it is written. */
export interface Example<Param = unknown> {
  /** Who is logged in: the owner of three cars unless told otherwise. */
  as?: 'owner' | 'newcomer' | 'merchant' | 'partner' | 'guest';
  /** The hotspot of a dashcam that the phone is on, and that dashcam's bind token. */
  hotspot?: { wifi: string; token: string };
  /** The name of its window, where it is not the page's own. */
  name?: string;
  title?: string;
  /** Opens the page in the generic window with this data. */
  data?: DataOf<Param>;
  /** Opens the page as a window of its own with this parameter. */
  param?: Param extends undefined ? object : Param;
  /** Opens it with the parameter as a frame over the start page. The way back closes it, but not a tab. */
  frame?: true | 'tab';
  /** Further pictures of it in the gallery, each by a word of its own. What they leave out is as above. */
  more?: Record<string, Omit<Example<Param>, 'more'>>;
}

/** Every page of a part has its example. */
export type Examples<List extends Pages> = { [Name in keyof List]: Example<ParamsOf<List>[Name]> };

export const examples: Record<string, Record<string, Example>> = {
  shell: { index: { more: { newcomer: { as: 'newcomer' }, guest: { as: 'guest' } } }, ...shellExamples },
  shared: sharedExamples,
  vehicles: vehiclesExamples,
  account: accountExamples,
  'car-care': carCareExamples,
  dashcam: dashcamExamples,
  energy: energyExamples,
  insurance: insuranceExamples,
  mall: mallExamples,
  'mutual-aid': mutualAidExamples,
  partner: partnerExamples,
  promotions: promotionsExamples,
};

export const exampleOf = (page: PageName) => Object.values(examples).map(part => part[page]).find(Boolean) ?? {};

/** Opens a page with its example, or with what is given in its place. */
export function openExample(page: PageName, given: Example = {}) {
  const { name = page, title, data, param, frame, hotspot } = { ...exampleOf(page), ...given };
  const shown = pageNamed(page);
  if (hotspot) {
    phone.wifi = hotspot.wifi;
    store.set('imeitoken', hotspot.token);
  }
  if (frame) openFrame('root', { name, page: shown, param });
  else if (param === undefined) openInWin({ name, page: shown, title, data });
  else openWin({ name, page: shown, param });
}
