import type { Page } from '@/engine/windows';
import { requireLogin } from '@/widget/script/require-login';
import { withProps } from '@/widget/script/with-props';

export const vehicles = {
  'car-centra': () => requireLogin(import('./car-centra.vue')),
  'car-info': (): Page<import('./car-info.vue').Param> => import('./car-info.vue'),
  'car-info-modify': (): Page<import('./car-info-modify.vue').Param> => import('./car-info-modify.vue'),
  'car-auth': (): Page<import('./car-auth.vue').Param> => import('./car-auth.vue'),
  'car-transfer': (): Page<import('./car-transfer.vue').Param> => import('./car-transfer.vue'),
  'car-more': (): Page<import('./lookups/car-more.vue').Param> => import('./lookups/car-more.vue'),
  'car-limited-drive': (): Page<import('./lookups/car-limited-drive.vue').Param> =>
    import('./lookups/car-limited-drive.vue'),
  'car-limited-drive-result': (): Page<import('./lookups/car-limited-drive-result.vue').Param> =>
    import('./lookups/car-limited-drive-result.vue'),
  'car-check-grade': () => import('./lookups/car-check-grade.vue'),
  'car-result-grade': (): Page<import('./lookups/car-result-grade.vue').Param> =>
    import('./lookups/car-result-grade.vue'),
  'car-value-computed': () => import('./valuation/car-value-computed.vue'),
  'car-value-report': (): Page<import('./valuation/car-value-report.vue').Param> =>
    import('./valuation/car-value-report.vue'),
  'public/car-valuation-brand': (): Page<import('./valuation/car-valuation-brand.vue').Param> =>
    import('./valuation/car-valuation-brand.vue'),
  'public/car-valuation-info': (): Page<import('./valuation/car-valuation-info.vue').Param> =>
    import('./valuation/car-valuation-info.vue'),
  'win-resque': (): Page<import('./rescue/win-resque.vue').Param> => import('./rescue/win-resque.vue'),
  'user-resque': () => import('./rescue/user-resque.vue'),
  'user-resque-services': () => import('./rescue/user-resque-services.vue'),
  'user-resque-buy': () => import('./rescue/user-resque-buy.vue'),
  'user-resque-pay': () => import('./rescue/user-resque-pay.vue'),
  'user-resque-contract': () => import('./rescue/user-resque-contract.vue'),
  'user-resque-intro': () => import('./rescue/user-resque-intro.vue'),
  'user-resque-doresque': () => import('./rescue/user-resque-doresque.vue'),
  'public/car-active': (): Page<import('./rescue/car-active.vue').Param> => import('./rescue/car-active.vue'),
  'car-illegal-index': () => import('./violations/car-illegal-index.vue'),
  'car-choose': () => import('./violations/car-choose.vue'),
  'car-illegal-record': (): Page<import('./violations/car-illegal-record.vue').Param> =>
    import('./violations/car-illegal-record.vue'),
  'car-illegal-result': (): Page<import('./violations/car-illegal-result.vue').Param> =>
    import('./violations/car-illegal-result.vue'),
  'car-illegal-notice': (): Page<import('./violations/car-illegal-notice.vue').Param> =>
    import('./violations/car-illegal-notice.vue'),
  'car-acting-capture': (): Page<import('./violations/car-acting-capture.vue').Param> =>
    import('./violations/car-acting-capture.vue'),
  'car-add-info': (): Page<import('./violations/car-add-info.vue').Param> => import('./violations/car-add-info.vue'),
  'car-illegal-pay': (): Page<import('./violations/car-illegal-pay.vue').Param> =>
    import('./violations/car-illegal-pay.vue'),
  'car-check-year': () => import('./inspection/car-check-year.vue'),
  'car-year-strategy': () => import('./inspection/car-year-strategy.vue'),
  'car-year-transact': (): Page<import('./inspection/car-year-transact.vue').Param> =>
    import('./inspection/car-year-transact.vue'),
  'car-year-check': (): Page<import('./inspection/car-year-check.vue').Param> =>
    import('./inspection/car-year-check.vue'),
  'car-add-information': (): Page<import('./inspection/car-add-information.vue').Param> =>
    import('./inspection/car-add-information.vue'),
  'car-year-order': (): Page<import('./inspection/car-year-order.vue').Param> =>
    import('./inspection/car-year-order.vue'),
  'user-my-order': () => requireLogin(import('./orders/user-my-order.vue')),
  'car-order-detail': (): Page<import('./orders/car-order-detail.vue').Param> =>
    import('./orders/car-order-detail.vue'),
  'car-oil-order-info': (): Page<import('./orders/car-order-detail.vue').Param> =>
    withProps(import('./orders/car-order-detail.vue'), { isFuelCardOrder: true }),
  'car-wait-pay': (): Page<import('./orders/car-wait-pay.vue').Param> => import('./orders/car-wait-pay.vue'),
  'car-use-coupon': (): Page<import('./orders/car-use-coupon.vue').Param> => import('./orders/car-use-coupon.vue'),
  'index-frame1': (): Page<import('./kelvard/index-frame1.vue').Param> => import('./kelvard/index-frame1.vue'),
  'odb-my-odb': () => requireLogin(import('./kelvard/device-centre.vue')),
  'car-obd-center': () => requireLogin(withProps(import('./kelvard/device-centre.vue'), { advertises: true })),
  'car-OBD': (): Page<import('./kelvard/car-OBD.vue').Param> => import('./kelvard/car-OBD.vue'),
  'car-obd-bind': () => import('./kelvard/car-obd-bind.vue'),
  'flow-recharge': (): Page<import('./kelvard/data-plan-payment.vue').Param> =>
    import('./kelvard/data-plan-payment.vue'),
  'obd-flow-pay': (): Page<import('./kelvard/data-plan-payment.vue').Param> =>
    import('./kelvard/data-plan-payment.vue'),
  'obd-location': (): Page<import('./kelvard/obd-location.vue').Param> => import('./kelvard/obd-location.vue'),
  'odb-shock-warn': (): Page<import('./kelvard/odb-shock-warn.vue').Param> => import('./kelvard/odb-shock-warn.vue'),
  odb_housekeeper: (): Page<import('./kelvard/odb_housekeeper.vue').Param> => import('./kelvard/odb_housekeeper.vue'),
  'today-journey': (): Page<import('./kelvard/today-journey.vue').Param> => import('./kelvard/today-journey.vue'),
  'drive-line': (): Page<import('./kelvard/drive-line.vue').Param> => import('./kelvard/drive-line.vue'),
  'drive-action': (): Page<import('./kelvard/drive-action.vue').Param> => import('./kelvard/drive-action.vue'),
  'car-alarm-set': (): Page<import('./kelvard/car-alarm-set.vue').Param> => import('./kelvard/car-alarm-set.vue'),
  'car-danger': (): Page<import('./kelvard/car-danger.vue').Param> => import('./kelvard/car-danger.vue'),
  'car-emergency': (): Page<import('./kelvard/car-emergency.vue').Param> => import('./kelvard/car-emergency.vue'),
  'car-emergency-add': (): Page<import('./kelvard/car-emergency-add.vue').Param> =>
    import('./kelvard/car-emergency-add.vue'),
  'car-detail': (): Page<import('./car-detail.vue').Param> => import('./car-detail.vue'),
  'car-oil': () => import('./fuel-card/car-oil.vue'),
  'car-oil-pay': (): Page<import('./fuel-card/car-oil-pay.vue').Param> => import('./fuel-card/car-oil-pay.vue'),
};
