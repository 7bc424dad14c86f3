import { trialOnly } from '@/widget/script/settings';

/** The company's data for contracts. */
export const company = {
  name: import.meta.env.VITE_COMPANY_NAME || trialOnly('米洛养车科技有限公司'),
  address: import.meta.env.VITE_COMPANY_ADDRESS || trialOnly('四川省成都市武侯区天府三街218号'),
  legalRepresentative: import.meta.env.VITE_COMPANY_HEAD || trialOnly('周明远'),
  account: import.meta.env.VITE_COMPANY_ACCOUNT || trialOnly('5100 0000 0000 0000 001'),
  bank: import.meta.env.VITE_COMPANY_BANK || trialOnly('成都示范银行天府支行'),
};
