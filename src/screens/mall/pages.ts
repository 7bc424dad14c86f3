import type { Examples } from '../examples';

const merchant = () => import('./merchants/merchant-page.vue');
const servicePackage = () => import('./merchants/package-page.vue');
const purchase = () => import('./merchants/purchase-page.vue');
const voucher = () => import('./merchants/voucher-page.vue');

export const mall = {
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
