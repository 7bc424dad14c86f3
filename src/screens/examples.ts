import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { openFrame, openWin, type PageName } from '@/engine/windows';
import { openInWin, toPageName } from '@/widget/script/win';
import { accountExamples } from './account/examples';
import { carCareExamples } from './car-care/examples';
import { dashcamExamples } from './dashcam/examples';
import { energyExamples } from './energy/examples';
import type { Example } from './example-types';
import { insuranceExamples } from './insurance/examples';
import { mallExamples } from './mall/examples';
import { mutualAidExamples } from './mutual-aid/examples';
import { partnerExamples } from './partner/examples';
import { promotionsExamples } from './promotions/examples';
import { sharedExamples } from './shared/examples';
import { shellExamples } from './shell/examples';
import { vehiclesExamples } from './vehicles/examples';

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

export const getExample = (page: PageName) =>
  Object.values(examples)
    .map(part => part[page])
    .find(Boolean) ?? {};

/** Opens a page with its example. Fields of `overrides` override it. */
export function openExample(page: PageName, overrides: Example = {}) {
  const { name = page, title, data, param, frame, hotspot } = { ...getExample(page), ...overrides };
  const namedPage = toPageName(page);
  if (hotspot) {
    phone.wifi = hotspot.wifi;
    store.set('imeitoken', hotspot.token);
  }
  if (frame) openFrame('root', { name, page: namedPage, param });
  else if (param === undefined) openInWin({ name, page: namedPage, title, data });
  else openWin({ name, page: namedPage, param });
}
