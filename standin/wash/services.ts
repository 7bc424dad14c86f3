/** The washes on offer. */
import Big from 'big.js';

export interface Service {
  id: number;
  priceId: number;
  name: string;
  intro: string;
  carPrice: number;
  suvPrice: number;
  includes: string[];
  present: string;
}
export const services: Service[] = [
  {
    id: 1,
    priceId: 11,
    name: '外观标准洗车',
    intro: '车身、轮毂、玻璃清洁，约30分钟',
    carPrice: 39,
    suvPrice: 49,
    includes: ['车身泡沫清洗', '轮毂清洁', '玻璃清洁', '车身擦干'],
    present: '<p>轮胎上光</p>',
  },
  {
    id: 2,
    priceId: 12,
    name: '内外精洗',
    intro: '外观标准洗车，加车内吸尘和内饰清洁',
    carPrice: 79,
    suvPrice: 99,
    includes: ['外观标准洗车全部项目', '车内吸尘', '仪表台与座椅清洁', '脚垫清洗'],
    present: '',
  },
  {
    id: 3,
    priceId: 13,
    name: '打蜡护理',
    intro: '精洗后手工打蜡，漆面光亮三个月',
    carPrice: 168,
    suvPrice: 198,
    includes: ['内外精洗全部项目', '漆面去污', '手工打蜡'],
    present: '<p>车内香薰一支</p>',
  },
];
export const MEMBER_DISCOUNT_YUAN = 6;
export const formatYuan = (amount: Big | number) => new Big(amount).toFixed(2);
export const findService = (id: number | string) => services.find(one => one.id === Number(id));
