/** Applications of shops that want to work with the company. */
import type { UserService } from '@/widget/script/url';
import { type Handlers, refuse } from './handlers';
import { createResettableRows } from './world';

const services = ['维修保养', '钣金喷漆', '洗车美容', '轮胎更换', '道路救援', '年审代办', '其他'].map(
  (pro_name, i) => ({ id: i + 1, pro_name }),
);

/** Shops that want to work with the company. */
export const shopApplications = createResettableRows<{ shop: string; tel: string; services: number[] }>(() => []);

export const shopApplicationHandlers = {
  'Weibao/projectBack': () => services,
  'Weibao/projectAdd': ({ shopName, tel, projectName }) => {
    if (shopApplications.some(one => one.shop === shopName && one.tel === tel))
      return refuse('该店铺已提交过申请，请耐心等待');
    shopApplications.push({ shop: shopName, tel, services: JSON.parse(projectName) as number[] });
    return { msg: '提交成功，工作人员会尽快与您联系' };
  },
} satisfies Partial<Handlers<UserService>>;
