import type { UserService } from '@/widget/script/url';
import { type Answers, refuse } from './answers';
import { table } from './world';

interface Signature { user: string; img: string; cityName: string; cityCode: string }
/** Who has signed to become a partner, and for which city. The latest one counts. */
export const signatures = table<Signature>(() => []);

export const signatureAnswers = {
  'Partner/upSign': ({ img, cityName, cityCode }, { user }) => {
    if (!user) return refuse('请先登录');
    if (!img) return refuse('请重新签名');
    if (!cityName || !cityCode) return refuse('请选择常驻城市');
    signatures.unshift({ user: user.guid, img, cityName, cityCode });
    return { msg: '签名提交成功' };
  },
} satisfies Partial<Answers<UserService>>;
