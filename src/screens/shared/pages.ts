import type { Page } from '@/engine/windows';

const regionPicker = () => import('./choose-region.vue');

export const shared = {
  chooseCity: regionPicker,
  chooseCity0: regionPicker,
  chooseCity01: regionPicker,
  chooseCity02: regionPicker,
  chooseCity03: regionPicker,
  'public/pay-success': (): Page<import('../public/pay-success.vue').Param> => import('../public/pay-success.vue'),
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
};
