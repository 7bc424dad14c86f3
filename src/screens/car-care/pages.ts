import type { Page } from '@/engine/windows';
import { requirePartner } from '@/widget/script/partners';
import { requireLogin } from '@/widget/script/require-login';

const loadPaintCheckout = (): Page<import('./paint/PaintCheckout.vue').Param> => import('./paint/PaintCheckout.vue');
const loadDayTimes = (): Page<import('./wash/day-times.vue').Param> => import('./wash/day-times.vue');

export const carCare = {
  'win-car-wash': (): Page<import('./wash/win-car-wash.vue').Param> => import('./wash/win-car-wash.vue'),
  'car-wash-server-list': () => import('./wash/car-wash-server-list.vue'),
  'car-wash-server-detail': (): Page<import('./wash/car-wash-server-detail.vue').Param> =>
    import('./wash/car-wash-server-detail.vue'),
  'car-wash-yuyue': (): Page<import('./wash/car-wash-yuyue.vue').Param> =>
    requirePartner('map', import('./wash/car-wash-yuyue.vue')),
  'car-wash-coupon': (): Page<import('./wash/car-wash-coupon.vue').Param> => import('./wash/car-wash-coupon.vue'),
  'win-wash-location': (): Page<import('./wash/win-wash-location.vue').Param> => import('./wash/win-wash-location.vue'),
  'car-wash-location': () => import('./wash/car-wash-location.vue'),
  'car-wash-search-addr-list': (): Page<import('./wash/car-wash-search-addr-list.vue').Param> =>
    import('./wash/car-wash-search-addr-list.vue'),
  'win-wash-time': (): Page<import('./wash/win-wash-time.vue').Param> => import('./wash/win-wash-time.vue'),
  'car-wash-yuyue-time1': loadDayTimes,
  'car-wash-yuyue-time2': loadDayTimes,
  'car-wash-yuyue-time3': loadDayTimes,
  'car-wash-yuyue-time4': loadDayTimes,
  'car-wash-yuyue-time5': loadDayTimes,
  'car-wash-paymoney': (): Page<import('./wash/car-wash-paymoney.vue').Param> => import('./wash/car-wash-paymoney.vue'),
  'car-wash-order-list': () => import('./wash/car-wash-order-list.vue'),
  'car-wash-order-info': (): Page<import('./wash/car-wash-order-info.vue').Param> =>
    import('./wash/car-wash-order-info.vue'),
  'car-wash-order-qx': (): Page<import('./wash/car-wash-order-qx.vue').Param> => import('./wash/car-wash-order-qx.vue'),
  'car-wash-order-evaluate': (): Page<import('./wash/car-wash-order-evaluate.vue').Param> =>
    import('./wash/car-wash-order-evaluate.vue'),
  'Car-paint': () => requireLogin(import('./paint/Car-paint.vue')),
  'Car-paint-face-conversion': () => import('./paint/Car-paint-face-conversion.vue'),
  'Car-paint-pay': loadPaintCheckout,
  'Car-paint-pays': loadPaintCheckout,
  'Car-paint-order': () => requireLogin(import('./paint/Car-paint-order.vue')),
  'Car-paint-detail': (): Page<import('./paint/Car-paint-detail.vue').Param> => import('./paint/Car-paint-detail.vue'),
  'wb-details': () => import('./shops/wb-details.vue'),
  'wb-sign-up': () => import('./shops/wb-sign-up.vue'),
  'business-lists': (): Page<import('./shops/business-lists.vue').Param> => import('./shops/business-lists.vue'),
  'business-lists-screen': () => import('./shops/business-lists-screen.vue'),
  'business-detail': (): Page<import('./shops/business-detail.vue').Param> => import('./shops/business-detail.vue'),
  'business-all-comments': (): Page<import('./shops/business-all-comments.vue').Param> =>
    import('./shops/business-all-comments.vue'),
  'business-carwash-evaluate': (): Page<import('./reviews/business-carwash-evaluate.vue').Param> =>
    import('./reviews/business-carwash-evaluate.vue'),
  'business-carwash-evalutedetail': (): Page<import('./reviews/business-carwash-evalutedetail.vue').Param> =>
    import('./reviews/business-carwash-evalutedetail.vue'),
  'Appointment-add': (): Page<import('./booking/Appointment-add.vue').Param> =>
    requireLogin(import('./booking/Appointment-add.vue')),
  'Appointment-details': (): Page<import('./booking/Appointment-details.vue').Param> =>
    import('./booking/Appointment-details.vue'),
  'yuyue-information-entry': (): Page<import('./customers/yuyue-information-entry.vue').Param> =>
    import('./customers/yuyue-information-entry.vue'),
  user_info: (): Page<import('./customers/user_info.vue').Param> => import('./customers/user_info.vue'),
  'yuyue-maintain-record': () => import('./customers/yuyue-maintain-record.vue'),
};
