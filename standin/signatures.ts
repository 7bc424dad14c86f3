/** Signatures with which users become partners. */
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from './handlers';
import { demoGuids, createResettableRows, type User } from './world';

interface Signature {
  user: string;
  img: string;
  cityName: string;
  cityCode: string;
}
/** Signatures of future partners, with their city; the latest comes first. */
export const signatures = createResettableRows<Signature>(() => [
  { user: demoGuids.owner, img: 'sign-林知夏.png', cityName: '成都市', cityCode: '510100' },
  { user: demoGuids.partner, img: 'sign-苏晴.png', cityName: '成都市', cityCode: '510100' },
]);

/** The city that the user named when signing. */
export const getResidentCityFields = (user?: User) => {
  const { cityName: partner_city_name = '', cityCode: partner_city = '' } =
    signatures.find(one => one.user === user?.guid) ?? {};
  return { partner_city_name, partner_city };
};

export const signatureHandlers = {
  'Partner/upSign': ({ img, cityName, cityCode }, { user }) => {
    if (!user) return refuse('请先登录');
    if (!img) return refuse('请重新签名');
    if (!cityName || !cityCode) return refuse('请选择常驻城市');
    signatures.unshift({ user: user.guid, img, cityName, cityCode });
    return { msg: '签名提交成功' };
  },
} satisfies Partial<Handlers<UserService>>;
