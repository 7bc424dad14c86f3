import type { Page } from '@/engine/windows';
import { requireLogin } from '@/widget/script/require-login';

const insurers = (): Page<import('./bx-all-coms.vue').Param> => import('./bx-all-coms.vue');
const regionPicker = (): Page<import('./choose-region.vue').Param> => import('./choose-region.vue');

export const shared = {
  chooseCity: regionPicker,
  chooseCity0: regionPicker,
  chooseCity01: regionPicker,
  chooseCity02: regionPicker,
  chooseCity03: regionPicker,
  'public/pay-success': (): Page<import('./pay/pay-success.vue').Param> => import('./pay/pay-success.vue'),
  'car-paySuccess': (): Page<import('./pay/car-paySuccess.vue').Param> => import('./pay/car-paySuccess.vue'),
  'car-year-paySuccess': (): Page<import('./pay/car-paySuccess.vue').Param> => import('./pay/car-paySuccess.vue'),
  'win-clip': (): Page<import('./win-clip.vue').Param> => import('./win-clip.vue'),
  clip: (): Page<import('./clip.vue').Param> => import('./clip.vue'),
  'share-icon-page': (): Page<import('./share/share-icon-page.vue').Param> => import('./share/share-icon-page.vue'),
  'share-menu': (): Page<import('./share/share-menu.vue').Param> => import('./share/share-menu.vue'),
  'win-share-web': (): Page<import('./share/win-share-web.vue').Param> => import('./share/win-share-web.vue'),
  goimg: (): Page<import('./goimg.vue').Param> => import('./goimg.vue'),
  'photo-brower': (): Page<import('./photo-brower.vue').Param> => import('./photo-brower.vue'),
  'public/photo-brower': (): Page<import('./photo-brower.vue').Param> => import('./photo-brower.vue'),
  'public/pb-addcar': (): Page<import('./cars/pb-addcar.vue').Param> => import('./cars/pb-addcar.vue'),
  'public/pb-common-status': (): Page<import('./cars/pb-common-status.vue').Param> =>
    import('./cars/pb-common-status.vue'),
  'public/pb-add-carnum': (): Page<import('./cars/pb-add-carnum.vue').Param> => import('./cars/pb-add-carnum.vue'),
  'public/pb-add-carpro': (): Page<import('./cars/pb-add-carpro.vue').Param> => import('./cars/pb-add-carpro.vue'),
  'public/pb-car-chexi': (): Page<import('./cars/pb-car-chexi.vue').Param> => import('./cars/pb-car-chexi.vue'),
  'public/pb-choose': (): Page<import('./cars/pb-choose.vue').Param> => requireLogin(import('./cars/pb-choose.vue')),
  'public/vtl-pb-choose': () => import('./cars/vtl-pb-choose.vue'),
  'public/vtl-pb-addcar': (): Page<import('./cars/vtl-pb-addcar.vue').Param> => import('./cars/vtl-pb-addcar.vue'),
  'public/vtl-pb-common-status': (): Page<import('./cars/vtl-pb-common-status.vue').Param> =>
    import('./cars/vtl-pb-common-status.vue'),
  'public/bx-all-city': (): Page<import('./bx-all-city.vue').Param> => import('./bx-all-city.vue'),
  'public/bx-all-coms': insurers,
  'public/bx-all-coms_new': insurers,
};
