import type { MerchantListItem } from '@/widget/requests';
import { table } from './world';

const merchant = (id: number, store_name: string, score: number, area: string, km: string, ...projects: string[]): MerchantListItem =>
  ({ guid: `shop-${id}`, logo: `shop/${id}.png`, store_name, score, area, km, pro_ject: projects.map(name => ({ name })) });

/** Car-care shops near the user, the nearest first. */
export const merchants = table<MerchantListItem>(() => [
  merchant(1, '米洛养车·天府三街店', 5, '高新区', '0.8', '洗车', '保养', '轮胎'),
  merchant(2, '驰安汽车服务中心', 4.5, '武侯区', '1.6', '保养', '钣喷', '电瓶'),
  merchant(3, '净界精致洗护', 4, '锦江区', '2.3', '洗车', '美容', '贴膜'),
  merchant(4, '老陈汽修', 4, '青羊区', '3.1', '维修', '保养'),
  merchant(5, '漆先生快喷', 3, '成华区', '4.7', '喷漆', '美容'),
  merchant(6, '一路顺轮胎', 3, '金牛区', '5.9', '轮胎', '四轮定位'),
]);
