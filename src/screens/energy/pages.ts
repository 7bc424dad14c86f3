import type { Page } from '@/engine/windows';
import { requirePartner } from '@/widget/script/partners';
import { requireLogin } from '@/widget/script/require-login';

export const energy = {
  addOil: () => requirePartner('map', requireLogin(import('./fuel/addOil.vue'))),
  'gas-station-details': (): Page<import('./fuel/gas-station-details.vue').Param> =>
    requireLogin(import('./fuel/gas-station-details.vue')),
  'addoil-loadwin': (): Page<import('./fuel/addoil-loadwin.vue').Param> => import('./fuel/addoil-loadwin.vue'),
  'addoil-payment': () => import('./fuel/addoil-payment.vue'),
  'addoil-orders': (): Page<import('./fuel/addoil-orders.vue').Param> =>
    requirePartner('fuel', import('./fuel/addoil-orders.vue')),
  'order-details': (): Page<import('./fuel/order-details.vue').Param> => import('./fuel/order-details.vue'),
  'addoil-quotalist': (): Page<import('./fuel/addoil-quotalist.vue').Param> => import('./fuel/addoil-quotalist.vue'),
  'addoil-like': () => import('./fuel/addoil-like.vue'),
  'addoil-help': () => import('./fuel/addoil-help.vue'),
  cardian: (): Page<import('./charging/cardian.vue').Param> =>
    requirePartner('charging', import('./charging/cardian.vue')),
  'charge-info': (): Page<import('./charging/charge-info.vue').Param> =>
    requirePartner('charging', import('./charging/charge-info.vue')),
  charge_title_frame: (): Page<import('./charging/charge_title_frame.vue').Param> =>
    import('./charging/charge_title_frame.vue'),
  charge: (): Page<import('./charging/charge.vue').Param> =>
    requirePartner('charging', import('./charging/charge.vue')),
  'charge-order': () => import('./charging/charge-order.vue'),
  'drive-nagative': (): Page<import('./travel/drive-nagative.vue').Param> =>
    requirePartner('map', import('./travel/drive-nagative.vue')),
  'public/searchFrm': (): Page<import('./travel/searchFrm.vue').Param> => import('./travel/searchFrm.vue'),
  demoq: () => import('./travel/demoq.vue'),
  'drive-nearby': (): Page<import('./travel/drive-nearby.vue').Param> =>
    requirePartner('map', import('./travel/drive-nearby.vue')),
  'drive-sos': () => import('./travel/drive-sos.vue'),
  'drive-taxi': () => import('./travel/drive-taxi.vue'),
  'public/drive-index-footernav': (): Page<import('./travel/drive-index-footernav.vue').Param> =>
    import('./travel/drive-index-footernav.vue'),
  'index-frame5': () => requireLogin(import('./recharge/index-frame5.vue')),
};
