import type { Examples } from '../examples';
import { makeExamples } from './examples';

const insurers = () => import('../public/bx-all-coms.vue');
const offer = () => import('./purchase/package-offer.vue');
const confirmation = () => import('./purchase/package-confirmation.vue');
const payment = () => import('./purchase/pay-bx.vue');

export const insurance = {
  'bx-index': () => import('./centre/bx-index.vue'),
  'zizhuBx': () => import('./centre/zizhuBx.vue'),
  'car-info-comfirm': () => import('./quote/car-info-comfirm.vue'),
  'bx-bdinfo': () => import('./quote/bx-bdinfo.vue'),
  'bx-company-list': () => import('./quote/bx-company-list.vue'),
  'public/bx-all-coms': insurers,
  'public/bx-all-coms_new': insurers,
  'bx-type-list': () => import('./quote/bx-type-list.vue'),
  'bx-type-list_new': () => import('./quote/bx-type-list_new.vue'),
  'car-owner': () => import('./quote/car-owner.vue'),
  'bx-bj-complete': () => import('./quote/bx-bj-complete.vue'),
  'bx-log-list': () => import('./quote/bx-log-list.vue'),
  'bx-bj-list': () => import('./quote/bx-bj-list.vue'),
  'bx-bj-info': () => import('./purchase/bx-bj-info.vue'),
  'bx-buy-year': offer,
  'bx-buy-lmk': offer,
  'bx-buy-bnt': offer,
  'bx-buy-crl': () => import('./purchase/bx-buy-crl.vue'),
  'public/bnt-day-set': () => import('../public/bnt-day-set.vue'),
  'bx-year-show': confirmation,
  'bx-lmk-show': confirmation,
  'bx-bnt-show': confirmation,
  'bx-crl-show': confirmation,
  'bx-jqx-show': () => import('./purchase/bx-jqx-show.vue'),
  'pay-bx': payment,
  'pay-crl': payment,
  'my-bx': () => import('./policies/my-bx.vue'),
  'bx-info': () => import('./policies/bx-info.vue'),
  'bx-run': () => import('./policies/bx-run.vue'),
  'bx-money-list': () => import('./policies/bx-money-list.vue'),
  'bx-list': () => import('./policies/bx-list.vue'),
  'jqx-info': () => import('./policies/jqx-info.vue'),
  'bx-xu-bao': () => import('./policies/bx-xu-bao.vue'),
  'bx-xubao-pay': () => import('./policies/bx-xubao-pay.vue'),
  'ds-index': () => import('./cards/ds-index.vue'),
  'ds-info': () => import('./cards/ds-info.vue'),
  'ds-activation': () => import('./cards/ds-activation.vue'),
};

export const insuranceExamples: Examples<typeof insurance> = makeExamples();
