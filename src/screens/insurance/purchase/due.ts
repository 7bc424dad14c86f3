import { add, money } from '@/widget/script/money';
import type { BxPayOrder } from './requests';

/** What an order costs: its rows, and the one text of the amount that is shown, signed and sent. */
export interface Due { rows: [label: string, amount: string | undefined][]; amount: string; needsAddress: boolean }

const yearly = ['YEAR', 'YAD', 'YQS', 'YQD'];
const COMPULSORY = '交强险车船税';
const yuan = (amount: number | string | undefined) => amount === undefined ? undefined : `¥${amount}`;

/** Corlune orders come with a total of their own, and their papers go to an address. */
export function dueOf(order: BxPayOrder, isCorlune: boolean): Due {
  if (!('bx' in order)) {
    const amount = String(order.nowPayJqx);
    return { rows: [[COMPULSORY, yuan(amount)], ['实付', yuan(amount)]], amount, needsAddress: isCorlune };
  }
  const { obd, jqx, bx, buyType, tb_money, yc_money, total_money, have_coupon, coupon_money } = order;
  const device = obd.obdBuy === 'YES' ? obd.obdPrice : undefined;
  const compulsory = jqx.buyJqx === 'YES' ? jqx.nowPay : undefined;
  const isYearly = yearly.includes(buyType);
  const amount = isCorlune ? String(total_money) : money(add(bx.bxDeposit, bx.bxPayMoney, compulsory, device));
  const premium: Due['rows'] = isCorlune
    ? [['投保金额', isYearly ? undefined : yuan(tb_money)], ['预存金额', Number(yc_money) > 0 ? yuan(yc_money) : undefined]]
    : [['投保金额', yuan(bx.bxPayMoney)], ['履约押金', isYearly ? undefined : yuan(bx.bxDeposit)]];
  return {
    rows: [
      ...premium,
      ['MireloKelvard+流量费', yuan(device)],
      [COMPULSORY, yuan(compulsory)],
      ['优惠券', isCorlune && compulsory !== undefined && have_coupon === 'YES' ? `-¥${coupon_money}` : undefined],
      ['实付', yuan(amount)],
    ],
    amount,
    needsAddress: isCorlune && (device !== undefined || compulsory !== undefined),
  };
}
