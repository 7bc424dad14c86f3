import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { openFrame, openWin, type PageName, type Pages, type ParamsOf } from '@/engine/windows';
import { type DataOf, openInWin, toPageName } from '@/widget/script/win';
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

/** An example of how to open a page, for tests, the gallery and development. */
export interface Example<Param = unknown> {
  /** The logged-in demo account. Default: `owner`, with three cars. */
  as?: 'owner' | 'newcomer' | 'merchant' | 'partner' | 'guest';
  /** Connects the phone to a dashcam's hotspot. `token`: the dashcam's bind token. */
  hotspot?: { wifi: string; token: string };
  /** Name of the window. Default: the page's name. */
  name?: string;
  title?: string;
  /** Opens the page in the generic window with this data. */
  data?: DataOf<Param>;
  /** Opens the page as a window of its own with this parameter. */
  param?: Param extends undefined ? object : Param;
  /** Opens the page as a frame over the start page. The back button closes it, except a `tab`. */
  frame?: true | 'tab';
  /** More examples for the gallery, by name. Fields left out are taken from this one. */
  variants?: Record<string, Omit<Example<Param>, 'more'>>;
}

/** One example for each page of `List`. */
export type Examples<List extends Pages> = { [Name in keyof List]: Example<ParamsOf<List>[Name]> };

export const examples: Record<string, Record<string, Example>> = {
  shell: { index: { variants: { newcomer: { as: 'newcomer' }, guest: { as: 'guest' } } }, ...shellExamples },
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

/** Opens a page with its example. Fields of `overrides` override it. */
export function openExample(page: PageName, overrides: Example = {}) {
  const { name = page, title, data, param, frame, hotspot } = { ...exampleOf(page), ...overrides };
  const namedPage = toPageName(page);
  if (hotspot) {
    phone.wifi = hotspot.wifi;
    store.set('imeitoken', hotspot.token);
  }
  if (frame) openFrame('root', { name, page: namedPage, param });
  else if (param === undefined) openInWin({ name, page: namedPage, title, data });
  else openWin({ name, page: namedPage, param });
}
