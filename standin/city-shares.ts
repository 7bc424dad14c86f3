/** Shares of a city, which partners buy. */
import Big from 'big.js';
import type { CityRole, CityShareCity } from '@/screens/partner/city-shares/requests';
import type { UserService } from '@/widget/script/url';
import { PARTNER_SHARES } from './example-earnings';
import { type Handlers, refuse } from './handlers';
import { prepareBill } from './money';
import { demoGuids, createResettableRows, type User } from './world';

const SHARE_PRICE_YUAN = 22_000;
const SHARES_PER_BLOCK: Record<CityRole, number> = { initiator: 3, holder: 1 };

const createCity = (
  letter: string,
  city_name: string,
  city_code: string,
  type: string,
  [availableShares, totalShares]: [number, number],
  more: Partial<CityShareCity> = {},
) => ({
  letter,
  id: city_code,
  city_name,
  city_code,
  type,
  fen_num: availableShares,
  zong_num: totalShares,
  sell_num: Math.round((totalShares - availableShares) / 2),
  is_have_initiator: 'YES' as CityShareCity['is_have_initiator'],
  ...more,
});
export const shareCities = createResettableRows(() => [
  createCity('C', '成都市', '5101', '一', [86, 300]),
  createCity('C', '重庆市', '5001', '一', [120, 300]),
  createCity('D', '德阳市', '5106', '三', [9, 60], { is_have_initiator: 'NO' }),
  createCity('L', '泸州市', '5105', '三', [0, 60]),
  createCity('L', '凉山彝族自治州', '5134', '三', [60, 60], { is_have_initiator: 'NO' }),
  createCity('M', '绵阳市', '5107', '二', [1, 120]),
  createCity('Y', '宜宾市', '5115', '三', [5, 60], { is_have_initiator: 'NO' }),
]);

/** Bought shares by user and city. */
export const holdings = createResettableRows<{ user: string; city_code: string; num: number }>(() => [
  { user: demoGuids.partner, city_code: '5101', num: PARTNER_SHARES },
]);

const texts: Record<CityRole, string> = {
  initiator:
    '<p>每个城市只有一位<strong>城市发起人</strong>，三份起购。</p><p>发起人组建本地团队，按份额享有全市经销业务的净收入，并可推荐城市股东加入。</p>',
  holder:
    '<p><strong>城市股东</strong>一份起购，按份额享有所在城市经销业务的净收入，每月结算。</p><p>收益随经营情况变化，请根据自身情况选择份额。</p>',
};

/** Districts to choose from, by city code. */
const districts: Record<string, string[]> = {
  5101: ['锦江区', '青羊区', '金牛区', '武侯区', '成华区', '高新区'],
  5001: ['渝中区', '江北区', '南岸区', '渝北区'],
  5106: ['旌阳区', '罗江区', '广汉市'],
  5107: ['涪城区', '游仙区', '江油市'],
  5115: ['翠屏区', '南溪区'],
  5134: ['西昌市', '会理市'],
  5105: ['江阳区'],
};

function orderShares(
  {
    type,
    num,
    city_code,
    name,
    idcard,
    img,
    area,
    pay_type,
  }: {
    type: string;
    num: string;
    city_code: string;
    name: string;
    idcard: string;
    img: string;
    area: string;
    pay_type: string;
  },
  user?: User,
) {
  const chosen = shareCities.find(one => one.city_code === city_code);
  const block = SHARES_PER_BLOCK[type as CityRole];
  const count = Number(num);
  if (!user) return refuse('请先登录');
  if (!chosen || !block) return refuse('该城市暂未开放');
  if (!name || !idcard || !img || !area) return refuse('订单信息不完整');
  if (type === 'initiator' && chosen.is_have_initiator === 'YES') return refuse('该城市已有发起人');
  if (!(count > 0) || count % block) return refuse('购买份额有误');
  if (count > chosen.fen_num) return refuse(`该城市仅剩${chosen.fen_num}份`);
  const bill = prepareBill(
    user,
    {
      amount: new Big(SHARE_PRICE_YUAN).times(count),
      name: '报单支付',
      goodsCode: 'csyys',
      onPaid() {
        chosen.fen_num -= count;
        if (!holdings.some(row => row.user === user.guid && row.city_code === city_code)) chosen.sell_num += 1;
        if (type === 'initiator') chosen.is_have_initiator = 'YES';
        holdings.push({ user: user.guid, city_code, num: count });
      },
    },
    pay_type,
  );
  return 'orderNum' in bill
    ? { order_num: bill.orderNum, money: bill.payMoney, time: bill.orderTime, order_info: bill.order_info }
    : bill;
}

export const cityShareHandlers = {
  'Declaration/get_city': () => ({
    status: 200,
    msg: '',
    ...Object.fromEntries(shareCities.map(({ letter }) => [letter, shareCities.filter(one => one.letter === letter)])),
  }),
  'Declaration/intro': () => ({ ...texts, num_money: SHARE_PRICE_YUAN }),
  'Declaration/get_area': ({ city_code }) => {
    const chosen = shareCities.find(one => one.city_code === city_code);
    return chosen ? [{ name: chosen.city_name, sub: (districts[city_code] ?? []).map(name => ({ name })) }] : [];
  },
  'Declaration/create_order': (sent, { user }) => orderShares(sent, user),
} satisfies Partial<Handlers<UserService>>;
