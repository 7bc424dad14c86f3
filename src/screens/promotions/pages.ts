import type { Page } from '@/engine/windows';
import { requireLogin } from '@/widget/script/require-login';

const activityHome = () => import('./invitation/home.vue');
const activityInfo = () => import('./invitation/info.vue');
const shareOffer = () => import('./sharing/share-offer.vue');

export const promotions = {
  'user-activity': () => import('./membership/user-activity.vue'),
  'user-mb-select-packages': (): Page<import('./membership/user-mb-select-packages.vue').Param> =>
    import('./membership/user-mb-select-packages.vue'),
  'user-mb-gift': (): Page<import('./membership/user-mb-gift.vue').Param> => import('./membership/user-mb-gift.vue'),
  'user-mb-298': (): Page<import('./membership/user-mb-298.vue').Param> => import('./membership/user-mb-298.vue'),
  'user-mb-gift-share': (): Page<import('./membership/user-mb-gift-share.vue').Param> =>
    import('./membership/user-mb-gift-share.vue'),
  'user-mb-notice': () => import('./membership/user-mb-notice.vue'),
  'user-mb-pay-order': (): Page<import('./membership/user-mb-pay-order.vue').Param> =>
    import('./membership/user-mb-pay-order.vue'),
  'user-mb-center': () => import('./membership/user-mb-center.vue'),
  'user-grown-center': () => requireLogin(import('./growth/user-grown-center.vue')),
  'user-how-to-get': () => import('./growth/user-how-to-get.vue'),
  'user-mission-center': () => import('./growth/user-mission-center.vue'),
  redmoy: (): Page<import('./check-in/redmoy.vue').Param> => import('./check-in/redmoy.vue'),
  redmoygz: () => import('./check-in/redmoygz.vue'),
  remoy0: (): Page<import('./check-in/remoy0.vue').Param> => import('./check-in/remoy0.vue'),
  'user-recommend-courteous': () => requireLogin(import('./sharing/user-recommend-courteous.vue')),
  'jy-new-people': shareOffer,
  'jygm-fengxiang': shareOffer,
  'member-month': () => import('./sharing/member-month.vue'),
  '298activity/index/index': activityHome,
  'menberIvitation/index/index': activityHome,
  '298activity/info/info': activityInfo,
  'menberIvitation/info/info': activityInfo,
  'menberIvitation/redeem/redeem': () => import('./invitation/redeem.vue'),
  'menberIvitation/record/record': () => import('./invitation/record.vue'),
  'menberIvitation/model/model': (): Page<import('./invitation/reward-dialog.vue').Param> =>
    import('./invitation/reward-dialog.vue'),
  'hd-kanJia': () => import('./bargain/hd-kanJia.vue'),
  'hd-kanjia-order': () => import('./bargain/hd-kanjia-order.vue'),
  'tl-index': (): Page<import('./lab/tl-index.vue').Param> => import('./lab/tl-index.vue'),
  'tl-center': (): Page<import('./lab/tl-center.vue').Param> => import('./lab/tl-center.vue'),
};
