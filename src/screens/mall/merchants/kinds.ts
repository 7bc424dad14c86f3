import type { CollectionType } from '@/widget/requests';
import type { PayWay } from '@/widget/script/pay';

interface Kind {
  detail: 'Yangc/lifeBusinessDetail' | 'Yangc/businessDetail';
  collection: CollectionType;
  summary: 'Yangc/lifeCheckOrder' | 'Yangc/checkOrder';
  order: 'Yangc/c_lifeProject_order' | 'Yangc/c_busproject_order';
  voucher: 'Yangc/lifeProjectOrderInfo' | 'Yangc/projectOrderInfo';
  ways: PayWay[];
  pages: {
    package: 'life-circle-plus' | 'shop-for-details-plus';
    purchase: 'life-for-pay' | 'shop-for-pay';
    voucher: 'life-for-payok' | 'shop-for-payok';
  };
}

/** What differs between merchants of daily life and of car care. */
const life: Kind = {
  detail: 'Yangc/lifeBusinessDetail', collection: 3, summary: 'Yangc/lifeCheckOrder', order: 'Yangc/c_lifeProject_order', voucher: 'Yangc/lifeProjectOrderInfo', ways: ['ALIPAY', 'WXPAY', 'BAGEPAY'],
  pages: { package: 'life-circle-plus', purchase: 'life-for-pay', voucher: 'life-for-payok' },
};
const care: Kind = {
  detail: 'Yangc/businessDetail', collection: 2, summary: 'Yangc/checkOrder', order: 'Yangc/c_busproject_order', voucher: 'Yangc/projectOrderInfo', ways: ['ALIPAY', 'WXPAY'],
  pages: { package: 'shop-for-details-plus', purchase: 'shop-for-pay', voucher: 'shop-for-payok' },
};
export const kindOf = (page: string) => /^life/.test(page) ? life : care;
