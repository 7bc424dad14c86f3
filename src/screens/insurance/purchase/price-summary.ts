import { add, formatMoney } from '@/widget/script/money';
import type { InsuranceOrder } from './requests';

/** Price of an order. `amount` is the exact text that is shown, signed and sent. */
interface PriceSummary {
  rows: [label: string, amount: string | undefined][];
  amount: string;
  /** Something is delivered: a policy on paper, or the device. */
  needsAddress: boolean;
}

const YEARLY_CODES = ['YEAR', 'YAD', 'YQS', 'YQD'];
const COMPULSORY = '交强险车船税';
const formatYuan = (amount: number | string | undefined) => (amount === undefined ? undefined : `¥${amount}`);

/**
 * Calculates the price as the confirmation page does from the draft, except for Corlune: that total comes with the
 * order.
 */
export function getPriceSummary(order: InsuranceOrder, isCorlune: boolean): PriceSummary {
  if (!('bx' in order)) {
    const amount = String(order.nowPayJqx);
    return {
      rows: [
        [COMPULSORY, formatYuan(amount)],
        ['实付', formatYuan(amount)],
      ],
      amount,
      needsAddress: true,
    };
  }
  const { obd, jqx, bx, buyType, tb_money, yc_money, total_money, have_coupon, coupon_money } = order;
  const devicePrice = obd.obdBuy === 'YES' ? obd.obdPrice : undefined;
  const compulsoryPrice = jqx.buyJqx === 'YES' ? jqx.nowPay : undefined;
  const isYearly = YEARLY_CODES.includes(buyType);
  const amount = isCorlune
    ? String(total_money)
    : formatMoney(add(bx.bxDeposit, bx.bxPayMoney, compulsoryPrice, devicePrice));
  const premium: PriceSummary['rows'] = isCorlune
    ? [
        ['投保金额', isYearly ? undefined : formatYuan(tb_money)],
        ['预存金额', Number(yc_money) > 0 ? formatYuan(yc_money) : undefined],
      ]
    : [
        ['投保金额', formatYuan(bx.bxPayMoney)],
        ['履约押金', isYearly ? undefined : formatYuan(bx.bxDeposit)],
      ];
  return {
    rows: [
      ...premium,
      ['MireloKelvard+流量费', formatYuan(devicePrice)],
      [COMPULSORY, formatYuan(compulsoryPrice)],
      ['优惠券', isCorlune && compulsoryPrice !== undefined && have_coupon === 'YES' ? `-¥${coupon_money}` : undefined],
      ['实付', formatYuan(amount)],
    ],
    amount,
    needsAddress: devicePrice !== undefined || compulsoryPrice !== undefined,
  };
}
