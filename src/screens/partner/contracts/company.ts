import { example } from '@/widget/script/settings';

/** The company as its contracts name it. */
export const company = {
  name: import.meta.env.VITE_COMPANY_NAME || example('米洛养车科技有限公司'),
  address: import.meta.env.VITE_COMPANY_ADDRESS || example('四川省成都市武侯区天府三街218号'),
  head: import.meta.env.VITE_COMPANY_HEAD || example('周明远'),
  account: import.meta.env.VITE_COMPANY_ACCOUNT || example('5100 0000 0000 0000 001'),
  bank: import.meta.env.VITE_COMPANY_BANK || example('成都示范银行天府支行'),
};
