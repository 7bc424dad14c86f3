import type { Page } from '@/engine/windows';
import { requirePartner } from '@/widget/script/partners';

export const mutualAid = {
  'minor-repair-vehicle': (): Page<import('./plan/minor-repair-vehicle.vue').Param> =>
    import('./plan/minor-repair-vehicle.vue'),
  'srb-index': () => import('./plan/srb-index.vue'),
  'srb-my-center': () => import('./plan/srb-my-center.vue'),
  'srb-my-guarantee': () => import('./plan/srb-my-guarantee.vue'),
  'srb-join-we': (): Page<import('./joining/srb-join-we.vue').Param> =>
    requirePartner('storage', import('./joining/srb-join-we.vue')),
  'srb-pay-meony': (): Page<import('./joining/srb-pay-meony.vue').Param> => import('./joining/srb-pay-meony.vue'),
  'srb-recharge-record': () => import('./joining/srb-recharge-record.vue'),
  'sign-zhifubao': (): Page<import('./joining/sign-zhifubao.vue').Param> => import('./joining/sign-zhifubao.vue'),
  'srb-uplode-img': (): Page<import('./photos/srb-uplode-img.vue').Param> => import('./photos/srb-uplode-img.vue'),
  'srb-uplode-imgs': (): Page<import('./photos/srb-uplode-imgs.vue').Param> => import('./photos/srb-uplode-imgs.vue'),
  'srb-uplode-audit-failure': (): Page<import('./photos/srb-uplode-audit-failure.vue').Param> =>
    import('./photos/srb-uplode-audit-failure.vue'),
  'srb-uplode-img-exhibition': (): Page<import('./photos/srb-uplode-img-exhibition.vue').Param> =>
    import('./photos/srb-uplode-img-exhibition.vue'),
  'srb-common-problem': () => import('./guide/srb-common-problem.vue'),
  'srb-mutual-aid': () => import('./guide/srb-mutual-aid.vue'),
  'srb-contact-customer-service': () => import('./guide/srb-contact-customer-service.vue'),
  'srb-about': () => import('./guide/srb-about.vue'),
  'srb-mutual-aid-application': (): Page<import('./claims/srb-mutual-aid-application.vue').Param> =>
    requirePartner('storage', import('./claims/srb-mutual-aid-application.vue')),
  'srb-mutual-aid-img': (): Page<import('./claims/srb-mutual-aid-img.vue').Param> =>
    import('./claims/srb-mutual-aid-img.vue'),
  'srb-mutual-aid-success': (): Page<import('./claims/srb-mutual-aid-success.vue').Param> =>
    import('./claims/srb-mutual-aid-success.vue'),
  'srb-mutual-aid-apply': (): Page<import('./claims/srb-mutual-aid-apply.vue').Param> =>
    import('./claims/srb-mutual-aid-apply.vue'),
  'srb-mutual-online-payment': (): Page<import('./claims/srb-mutual-online-payment.vue').Param> =>
    import('./claims/srb-mutual-online-payment.vue'),
  'srb-mutual-aid-record': () => import('./claims/srb-mutual-aid-record.vue'),
  'srb-publicity': () => import('./publicity/srb-publicity.vue'),
  'srb-publicity-details': () => import('./publicity/srb-publicity-details.vue'),
  'srb-event-details': (): Page<import('./publicity/srb-event-details.vue').Param> =>
    import('./publicity/srb-event-details.vue'),
  'srb-presentation': () => import('./inviting/srb-presentation.vue'),
  'share-srb': () => import('./inviting/share-srb.vue'),
  'srb-la-tj': () => import('./inviting/srb-la-tj.vue'),
};
