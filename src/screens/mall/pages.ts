import type { Examples } from '../examples';

const search = () => import('./browse/goods-search.vue');
const goods = () => import('./goods/shop-info.vue');
const merchant = () => import('./merchants/merchant-page.vue');
const servicePackage = () => import('./merchants/package-page.vue');
const purchase = () => import('./merchants/purchase-page.vue');
const voucher = () => import('./merchants/voucher-page.vue');

export const mall = {
  'index-frame2': () => import('./browse/index-frame2.vue'),
  'shop-search-page': search,
  'home-search': search,
  'shop-list': () => import('./browse/shop-list.vue'),
  'shop-info': goods,
  'shop-info1': goods,
  'shop-comment-list': () => import('./goods/shop-comment-list.vue'),
  'shop-store-choose': () => import('./goods/shop-store-choose.vue'),
  'win-cart': () => import('./cart/win-cart.vue'),
  'shop-cart': () => import('./cart/shop-cart.vue'),
  'shop-order-comfirm': () => import('./checkout/shop-order-comfirm.vue'),
  'life-circle': () => import('./merchants/life-circle.vue'),
  'search-life': () => import('./merchants/search-life.vue'),
  'life-circle-list': merchant,
  'Shop-for-details': merchant,
  'life-circle-plus': servicePackage,
  'shop-for-details-plus': servicePackage,
  'life-for-pay': purchase,
  'shop-for-pay': purchase,
  'life-for-payok': voucher,
  'shop-for-payok': voucher,
};

export const mallExamples: Examples<typeof mall> = {
  'index-frame2': { name: '商城', frame: 'tab' },
  'shop-search-page': { name: 'shopSearch', param: {} },
  'home-search': { name: 'homeSearch', param: {} },
  'shop-list': { name: 'shopList', title: '机油', data: { type_guid: 'care-1', type_name: '机油', type_img: 'fun/机油.png', ac_id: '' } },
  'shop-info': { name: 'shopInfo', param: { data: { pro_guid: 'goods-oil', ac_id: '' } } },
  'shop-info1': { name: 'shopInfo', param: { data: { pro_guid: 'goods-cam', ac_id: '' } } },
  'shop-comment-list': { name: 'shopCommentList', title: '商品评价', data: 'goods-oil' },
  'shop-store-choose': { name: 'shopInfoChoose', title: '选择门店', data: {} },
  'win-cart': { name: 'shopCart', param: { name: 'shopCart', page: 'shop-cart', title: '购物车' } },
  'shop-cart': { name: 'shopCart', param: {} },
  'shop-order-comfirm': { name: 'shopOrderComfirm', title: '订单确认', data: { shopId: ['cart-1', 'cart-2'] } },
  'life-circle': { name: '生活圈', frame: 'tab' },
  'search-life': { name: '生活搜索', frame: true, param: { searchvl: '火锅' } },
  'life-circle-list': { name: '生活通用详情', frame: true, param: { guid: 'life-2' } },
  'Shop-for-details': { name: '商铺通用详情', frame: true, param: { guid: 'shop-1' }, more: { new: { param: { guid: 'shop-9' } } } },
  'life-circle-plus': { name: '详细下单', frame: true, param: { id: 'life-2_0_0', guid: 'life-2' } },
  'shop-for-details-plus': { name: '详细下单', frame: true, param: { id: 'shop-1_0_0', guid: 'shop-1' } },
  'life-for-pay': { name: '订单购买页', frame: true, param: { id: 'life-2_0_0', guid: 'life-2' } },
  'shop-for-pay': { name: '订单购买页', frame: true, param: { id: 'shop-1_0_0', guid: 'shop-1' } },
  'life-for-payok': { name: 'ALIPAYOK', frame: true, param: { LIFEordernum: 'FW20268803' } },
  'shop-for-payok': { name: 'ALIPAYOK', frame: true, param: { LIFEordernum: 'FW20268801' } },
};
