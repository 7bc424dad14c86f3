import type { Page } from '@/engine/windows';
import { requireLogin } from '@/widget/script/require-login';
import { withProps } from '@/widget/script/with-props';
import type { MerchantKindName } from './merchants/kinds';

const search = () => import('./browse/goods-search.vue');
const merchant = (kindName: MerchantKindName): Page<import('./merchants/merchant-page.vue').Param> =>
  withProps(import('./merchants/merchant-page.vue'), { kindName });
const servicePackage = (kindName: MerchantKindName): Page<import('./merchants/package-page.vue').Param> =>
  withProps(import('./merchants/package-page.vue'), { kindName });
const purchase = (kindName: MerchantKindName): Page<import('./merchants/purchase-page.vue').Param> =>
  withProps(import('./merchants/purchase-page.vue'), { kindName });
const voucher = (kindName: MerchantKindName): Page<import('./merchants/voucher-page.vue').Param> =>
  withProps(import('./merchants/voucher-page.vue'), { kindName });
/** A return, in any state. The app opens it as `user-success-applay`; the other names had a state each. */
const returnStatus = (): Page<import('./returns/return-status.vue').Param> => import('./returns/return-status.vue');

export const mall = {
  'index-frame2': () => import('./browse/index-frame2.vue'),
  'shop-search-page': search,
  'home-search': search,
  'shop-list': (): Page<import('./browse/shop-list.vue').Param> => import('./browse/shop-list.vue'),
  'shop-info': (): Page<import('./goods/shop-info.vue').Param> =>
    withProps(import('./goods/shop-info.vue'), { sellsForPoints: true }),
  'shop-info1': (): Page<import('./goods/shop-info.vue').Param> => import('./goods/shop-info.vue'),
  'shop-comment-list': (): Page<import('./goods/shop-comment-list.vue').Param> =>
    import('./goods/shop-comment-list.vue'),
  'shop-store-choose': () => import('./goods/shop-store-choose.vue'),
  'win-cart': (): Page<import('./cart/win-cart.vue').Param> => import('./cart/win-cart.vue'),
  'shop-cart': () => import('./cart/shop-cart.vue'),
  'shop-order-comfirm': (): Page<import('./checkout/shop-order-comfirm.vue').Param> =>
    import('./checkout/shop-order-comfirm.vue'),
  'life-circle': () => import('./merchants/life-circle.vue'),
  'search-life': (): Page<import('./merchants/search-life.vue').Param> => import('./merchants/search-life.vue'),
  'life-circle-list': () => merchant('life'),
  'life-map': (): Page<import('./merchants/life-map.vue').Param> => import('./merchants/life-map.vue'),
  'Shop-for-details': () => merchant('care'),
  'life-circle-plus': () => servicePackage('life'),
  'shop-for-details-plus': () => servicePackage('care'),
  'life-for-pay': () => purchase('life'),
  'shop-for-pay': () => purchase('care'),
  'life-for-payok': () => voucher('life'),
  'shop-for-payok': () => voucher('care'),
  'shop-pro-share': (): Page<import('./goods/shop-pro-share.vue').Param> => import('./goods/shop-pro-share.vue'),
  'user-mall-orders': (): Page<import('./orders/user-mall-orders.vue').Param> =>
    requireLogin(withProps(import('./orders/user-mall-orders.vue'), { hasServices: true })),
  'my-orders': (): Page<import('./orders/user-mall-orders.vue').Param> =>
    requireLogin(import('./orders/user-mall-orders.vue')),
  'user-order-details': (): Page<import('./orders/order-details.vue').Param> =>
    withProps(import('./orders/order-details.vue'), { isSingle: true }),
  'user-order-detail': (): Page<import('./orders/order-details.vue').Param> => import('./orders/order-details.vue'),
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
