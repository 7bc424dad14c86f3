import { filled } from '@/widget/script/filled';
import { add, money, mul } from '@/widget/script/money';
import { settings } from '@/widget/script/settings';
import type { OfferDraft, OrderRequest } from './requests';

type Row = [label: string, value: string | undefined];

/** What a package costs, and how the order names it. */
export interface PackageBill {
  /** What matters most: name, number, unit. */
  figures: [name: string, value: string, unit: string][];
  fees: Row[];
  subtotal: Row[];
  /** Due for the package with its deposit, without device and compulsory insurance. */
  amount: number | string;
  /** All that is due, where the server has worked it out. */
  total?: string;
  order: Pick<OrderRequest, 'bntMoney' | 'bntDay'> & Partial<OrderRequest>;
}

interface Package {
  button: string;
  /** The terms: their titles, and the names of the company's pages. */
  terms: [title: string, page: string][];
  /** The terms are accepted with a box of their own. */
  hasBox?: true;
  /** The button that accepts them stands first where they are asked for. */
  agreesFirst?: true;
  /** The user reads and confirms this before signing. */
  warning?: string;
  bill: (draft: OfferDraft) => PackageBill;
}

const yuan = (amount: number | string) => filled`¥${amount}元`;
const aDay = (amount: string) => filled`¥${amount}元/天`;
const byUse = (driven: string, parked: string): Pick<PackageBill, 'figures' | 'fees'> => ({
  figures: [['开车', driven, '元/天'], ['停驶', parked, '元/天']], fees: [['开车', aDay(driven)], ['停驶', aDay(parked)]],
});
const BNT_DEPOSIT_DAYS = 20;
const fendrelTerms: Package['terms'] = [['《投保告知书》', 'gaozhishu'], ['《Fendrel约定条款》', 'fdlclause']];

/** By the page on which each is confirmed. */
export const packages: Record<string, Package> = {
  'bx-year-show': {
    button: '立即投保',
    terms: [['《投保告知书》', 'crlgaozhishu']],
    bill: ({ bxInfo: { price_year } }) => ({
      figures: [], fees: [['全年套餐金额', yuan(price_year)]], subtotal: [['投保金额(商业险)', yuan(price_year)]],
      amount: price_year, order: { dayMoney: 0, bntMoney: price_year, bntDay: 365 },
    }),
  },
  'bx-lmk-show': {
    button: '立即投保',
    terms: fendrelTerms,
    hasBox: true,
    bill: ({ bxInfo: { lmk_driver_money, lmk_nodriver_money, lmk_deposit } }) => ({
      ...byUse(lmk_driver_money, lmk_nodriver_money), subtotal: [['投保金额(商业险)', yuan(lmk_deposit)], ['履约保证金(商业险)', yuan(lmk_deposit)]],
      amount: mul(lmk_deposit, 2), order: { dayMoney: lmk_driver_money, bntMoney: 0, bntDay: 0 },
    }),
  },
  'bx-bnt-show': {
    button: '确定并购买',
    terms: fendrelTerms,
    hasBox: true,
    bill({ bxBill }) {
      const { bntDay, bntMoney, dayMoney } = bxBill!;
      const deposit = money(mul(dayMoney, BNT_DEPOSIT_DAYS));
      return {
        figures: [['充值天数', bntDay, '天'], ['预付金额', bntMoney, '元']],
        fees: [['每日费用', yuan(dayMoney)], ['购买天数', filled`${bntDay}天`], ['购买总额', filled`${bntMoney}元`]],
        subtotal: [['投保金额(商业险)', yuan(bntMoney)], ['履约保证金(商业险)', yuan(deposit)]],
        amount: add(bntMoney, deposit), order: { dayMoney, bntMoney, bntDay },
      };
    },
  },
  'bx-crl-show': {
    button: '立即投保',
    terms: [['《投保告知书》', 'crlgaozhishu'], ['《Corlune约定条款》', 'CorluneInsurance']],
    hasBox: true,
    agreesFirst: true,
    warning: `1、客户如果拔出MireloKelvard的状态下车辆发生出险，车辆被保人必须补齐剩余的商业险发票价全额，否则不予进行理赔。2、扣费说明：每日遇到下列情况会扣费，但仅扣一次：车辆点火、设备拔出、车辆失联。当发生异常扣费情况或者该车长期停在无网络的停车场时请及时联系客服${settings.servicePhone}，否则可能会产生每日持续的扣款。`,
    bill({ crlInfo, buyJqx }) {
      const { tip1, tip2, tb_money, yc_money, jqx_money, total_money, have_coupon, coupon_money, coupon_guid } = crlInfo!;
      const withJqx = buyJqx === 'YES';
      return {
        ...byUse(tip1, tip2),
        subtotal: [
          ['投保金额(商业险)', yuan(tb_money)], ['预存金额', yuan(yc_money)], ['投保金额(交强险)', withJqx ? yuan(jqx_money) : undefined],
          ['优惠券', withJqx && have_coupon === 'YES' ? filled`-¥${coupon_money}元` : undefined],
        ],
        amount: 0, total: total_money,
        order: { bxType: 'CRL', bntMoney: 0, bntDay: 0, obdType: settings.deviceModel, waitPayMoney: '0', tb_money, coupon_guid },
      };
    },
  },
};
