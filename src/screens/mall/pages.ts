import type { Page } from '@/engine/windows';
import { requireLogin } from '@/widget/script/require-login';

const search = () => import('./browse/goods-search.vue');
const goods = (): Page<import('./goods/shop-info.vue').Param> => import('./goods/shop-info.vue');
const merchant = (): Page<import('./merchants/merchant-page.vue').Param> => import('./merchants/merchant-page.vue');
const servicePackage = (): Page<import('./merchants/package-page.vue').Param> => import('./merchants/package-page.vue');
const purchase = (): Page<import('./merchants/purchase-page.vue').Param> => import('./merchants/purchase-page.vue');
const voucher = (): Page<import('./merchants/voucher-page.vue').Param> => import('./merchants/voucher-page.vue');
const orders = (): Page<import('./orders/user-mall-orders.vue').Param> =>
  requireLogin(import('./orders/user-mall-orders.vue'));
const order = (): Page<import('./orders/order-details.vue').Param> => import('./orders/order-details.vue');
const returnStatus = (): Page<import('./returns/return-status.vue').Param> => import('./returns/return-status.vue');

export const mall = {
  'index-frame2': () => import('./browse/index-frame2.vue'),
  'shop-search-page': search,
  'home-search': search,
  'shop-list': (): Page<import('./browse/shop-list.vue').Param> => import('./browse/shop-list.vue'),
  'shop-info': goods,
  'shop-info1': goods,
  'shop-comment-list': (): Page<import('./goods/shop-comment-list.vue').Param> =>
    import('./goods/shop-comment-list.vue'),
  'shop-store-choose': () => import('./goods/shop-store-choose.vue'),
  'win-cart': (): Page<import('./cart/win-cart.vue').Param> => import('./cart/win-cart.vue'),
  'shop-cart': () => import('./cart/shop-cart.vue'),
  'shop-order-comfirm': (): Page<import('./checkout/shop-order-comfirm.vue').Param> =>
    import('./checkout/shop-order-comfirm.vue'),
  'life-circle': () => import('./merchants/life-circle.vue'),
  'search-life': (): Page<import('./merchants/search-life.vue').Param> => import('./merchants/search-life.vue'),
  'life-circle-list': merchant,
  'life-map': () => import('./merchants/life-map.vue'),
  'Shop-for-details': merchant,
  'life-circle-plus': servicePackage,
  'shop-for-details-plus': servicePackage,
  'life-for-pay': purchase,
  'shop-for-pay': purchase,
  'life-for-payok': voucher,
  'shop-for-payok': voucher,
  'shop-pro-share': (): Page<import('./goods/shop-pro-share.vue').Param> => import('./goods/shop-pro-share.vue'),
  'user-mall-orders': orders,
  'my-orders': orders,
  'user-order-details': order,
  'user-order-detail': order,
  'user-shop-logistics': (): Page<import('./orders/user-shop-logistics.vue').Param> =>
    import('./orders/user-shop-logistics.vue'),
  'user-fill-evaluation': (): Page<import('./orders/user-fill-evaluation.vue').Param> =>
    import('./orders/user-fill-evaluation.vue'),
  'user-more-se': (): Page<import('./returns/user-more-se.vue').Param> => import('./returns/user-more-se.vue'),
  'user-return': (): Page<import('./returns/user-return.vue').Param> => import('./returns/user-return.vue'),
  'user-success-applay': returnStatus,
  'user-successful-applicationa': returnStatus,
  'user-successful-applicationb': returnStatus,
  'user-successful-applicationc': (): Page<import('./returns/user-successful-applicationc.vue').Param> =>
    import('./returns/user-successful-applicationc.vue'),
  'user-successful-applicationd': returnStatus,
  'user-successful-applicatione': returnStatus,
  'user-successful-applicationf': returnStatus,
};
