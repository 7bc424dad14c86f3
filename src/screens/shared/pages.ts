import type { Page } from '@/engine/windows';
import { requireLogin } from '@/widget/script/require-login';
import { type PropsOf, withProps } from '@/widget/script/with-props';

/** `title`, number of `levels`, `frame` to close, and `event` with the answer. */
const regionPicker = (
  props: PropsOf<typeof import('./choose-region.vue')>,
): Page<import('./choose-region.vue').Param> => withProps(import('./choose-region.vue'), props);
const photos = (kindsWithUrls: string[]): Page<import('./photo-brower.vue').Param> =>
  withProps(import('./photo-brower.vue'), { kindsWithUrls });

export const shared = {
  chooseCity: () =>
    regionPicker({ title: '选择地区', levels: 4, frame: 'citylist', event: 'cityname', sendsCode: true }),
  chooseCity0: () =>
    regionPicker({ title: '选择地区', levels: 4, frame: 'citylist0', event: 'cityname0', sendsCode: true }),
  chooseCity01: () => regionPicker({ title: '申请城市运营商', levels: 2, frame: 'citylist01', event: 'citylist01' }),
  chooseCity02: () => regionPicker({ title: '申请区县运营商', levels: 3, frame: 'citylist02', event: 'citylist02' }),
  chooseCity03: () => regionPicker({ title: '申请社区运营商', levels: 4, frame: 'citylist03', event: 'citylist03' }),
  'public/pay-success': (): Page<import('./pay/pay-success.vue').Param> => import('./pay/pay-success.vue'),
  'car-paySuccess': (): Page<import('./pay/car-paySuccess.vue').Param> =>
    withProps(import('./pay/car-paySuccess.vue'), { isPointsOrder: true }),
  'car-year-paySuccess': (): Page<import('./pay/car-paySuccess.vue').Param> => import('./pay/car-paySuccess.vue'),
  'win-clip': (): Page<import('./win-clip.vue').Param> => import('./win-clip.vue'),
  clip: (): Page<import('./clip.vue').Param> => import('./clip.vue'),
  'share-icon-page': (): Page<import('./share/share-icon-page.vue').Param> => import('./share/share-icon-page.vue'),
  'share-menu': (): Page<import('./share/share-menu.vue').Param> => import('./share/share-menu.vue'),
  'win-share-web': (): Page<import('./share/win-share-web.vue').Param> => import('./share/win-share-web.vue'),
  goimg: (): Page<import('./goimg.vue').Param> => import('./goimg.vue'),
  'photo-brower': () => photos(['CARD', 'XICHE']),
  'public/photo-brower': () => photos(['CARD', 'XICHE', 'warrior']),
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
  'public/bx-all-coms': (): Page<import('./bx-all-coms.vue').Param> => import('./bx-all-coms.vue'),
  'public/bx-all-coms_new': (): Page<import('./bx-all-coms.vue').Param> =>
    withProps(import('./bx-all-coms.vue'), { returnsId: true }),
};
