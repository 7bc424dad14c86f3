import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { openFrame, openWin, type PageName } from '@/engine/windows';
import { openInWin } from '@/widget/script/win';
import { accountExamples } from './account/pages';
import { carCareExamples } from './car-care/pages';
import { dashcamExamples } from './dashcam/pages';
import { energyExamples } from './energy/pages';
import { insuranceExamples } from './insurance/pages';
import { mallExamples } from './mall/pages';
import { mutualAidExamples } from './mutual-aid/pages';
import { partnerExamples } from './partner/pages';
import { promotionsExamples } from './promotions/pages';
import { sharedExamples } from './shared/pages';
import { shellExamples } from './shell/pages';
import { vehiclesExamples } from './vehicles/pages';

/** How a page is opened to try it alone: in the tests, in the gallery and while it is written. */
export interface Example {
  /** Who is logged in: the owner of three cars unless told otherwise. */
  as?: 'owner' | 'newcomer' | 'merchant' | 'partner' | 'guest';
  /** The hotspot of a dashcam that the phone is on, and that dashcam's bind token. */
  hotspot?: { wifi: string; token: string };
  /** The name of its window, where it is not the page's own. */
  name?: string;
  title?: string;
  /** Opens the page in the generic window with this data. */
  data?: unknown;
  /** Opens the page as a window of its own with this parameter. */
  param?: unknown;
  /** Opens it with the parameter as a frame over the start page. The way back closes it, but not a tab. */
  frame?: true | 'tab';
  /** Further pictures of it in the gallery, each by a word of its own. What they leave out is as above. */
  more?: Record<string, Omit<Example, 'more'>>;
}

/** Every page of a part has its example. */
export type Examples<Pages> = Record<keyof Pages, Example>;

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
  if (hotspot) {
    phone.wifi = hotspot.wifi;
    store.set('imeitoken', hotspot.token);
  }
  if (frame) openFrame('root', { name, page, param });
  else if (param === undefined) openInWin({ name, page, title, data });
  else openWin({ name, page, param });
}
