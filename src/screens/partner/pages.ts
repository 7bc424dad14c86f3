import type { Examples } from '../examples';

export const partner = {
  'oa-partner-signature': () => import('./signature/oa-partner-signature.vue'),
  'sign': () => import('./signature/sign.vue'),
};

export const partnerExamples: Examples<typeof partner> = {
  'oa-partner-signature': { name: 'oaPartnerSignature', title: '签名', data: { type: 'JSHHR', cityName: '成都市', cityCode: '510100' } },
  'sign': { title: '签名' },
};
