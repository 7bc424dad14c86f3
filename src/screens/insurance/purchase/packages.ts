import { add, formatMoney, mul } from '@/widget/script/money';
import { settings } from '@/widget/script/settings';
import { textIfAny } from '@/widget/script/text-if-any';
import type { PackageDraft, OrderRequest } from './requests';

type Row = [label: string, value: string | undefined];

/** Price of a package, and its fields in the order. */
interface PackageBill {
  /** Key figures: name, number, unit. */
  figures: [name: string, value: string, unit: string][];
  fees: Row[];
  subtotal: Row[];
  /** Price of the package with deposit, without device and compulsory insurance; 0 if `total` is set. */
  amount: number | string;
  /** Total price, if the server has calculated it. */
  total?: string;
  orderFields: Pick<OrderRequest, 'bntMoney' | 'bntDay'> & Partial<OrderRequest>;
}

interface PackageConfig {
  button: string;
  /** Titles of the terms, and names of their web pages. */
  terms: [title: string, page: string][];
  /** The terms are accepted with a checkbox. */
  hasCheckbox?: true;
  /** The user reads and confirms this before signing. */
  warning?: string;
  createBill: (draft: PackageDraft) => PackageBill;
}

const formatYuan = (amount: number | string) => textIfAny`¥${amount}元`;
const formatPerDay = (amount: string) => textIfAny`¥${amount}元/天`;
const createUsageRows = (driven: string, parked: string): Pick<PackageBill, 'figures' | 'fees'> => ({
  figures: [
    ['开车', driven, '元/天'],
    ['停驶', parked, '元/天'],
  ],
  fees: [
    ['开车', formatPerDay(driven)],
    ['停驶', formatPerDay(parked)],
  ],
});
const BNT_DEPOSIT_DAYS = 20;
const fendrelTerms: PackageConfig['terms'] = [
  ['《投保告知书》', 'gaozhishu'],
  ['《Fendrel约定条款》', 'fdlclause'],
];

/** By the name of the confirmation page. */
export const packages: Record<string, PackageConfig> = {
  'bx-year-show': {
    button: '立即投保',
    terms: [['《投保告知书》', 'crlgaozhishu']],
    createBill: ({ bxInfo: { price_year } }) => ({
      figures: [],
      fees: [['全年套餐金额', formatYuan(price_year)]],
      subtotal: [['投保金额(商业险)', formatYuan(price_year)]],
      amount: price_year,
      orderFields: { dayMoney: 0, bntMoney: price_year, bntDay: 365 },
    }),
  },
  'bx-lmk-show': {
    button: '立即投保',
    terms: fendrelTerms,
    hasCheckbox: true,
    createBill: ({ bxInfo: { lmk_driver_money, lmk_nodriver_money, lmk_deposit } }) => ({
      ...createUsageRows(lmk_driver_money, lmk_nodriver_money),
      subtotal: [
        ['投保金额(商业险)', formatYuan(lmk_deposit)],
        ['履约保证金(商业险)', formatYuan(lmk_deposit)],
      ],
      amount: mul(lmk_deposit, 2),
      orderFields: { dayMoney: lmk_driver_money, bntMoney: 0, bntDay: 0 },
    }),
  },
  'bx-bnt-show': {
    button: '确定并购买',
    terms: fendrelTerms,
    hasCheckbox: true,
    createBill({ bxBill }) {
      const { bntDay, bntMoney, dayMoney } = bxBill!;
      const deposit = formatMoney(mul(dayMoney, BNT_DEPOSIT_DAYS));
      return {
        figures: [
          ['充值天数', bntDay, '天'],
          ['预付金额', bntMoney, '元'],
        ],
        fees: [
          ['每日费用', formatYuan(dayMoney)],
          ['购买天数', textIfAny`${bntDay}天`],
          ['购买总额', textIfAny`${bntMoney}元`],
        ],
        subtotal: [
          ['投保金额(商业险)', formatYuan(bntMoney)],
          ['履约保证金(商业险)', formatYuan(deposit)],
        ],
        amount: add(bntMoney, deposit),
        orderFields: { dayMoney, bntMoney, bntDay },
      };
    },
  },
  'bx-crl-show': {
    button: '立即投保',
    terms: [
      ['《投保告知书》', 'crlgaozhishu'],
      ['《Corlune约定条款》', 'CorluneInsurance'],
    ],
    hasCheckbox: true,
    warning: `1、客户如果拔出MireloKelvard的状态下车辆发生出险，车辆被保人必须补齐剩余的商业险发票价全额，否则不予进行理赔。2、扣费说明：每日遇到下列情况会扣费，但仅扣一次：车辆点火、设备拔出、车辆失联。当发生异常扣费情况或者该车长期停在无网络的停车场时请及时联系客服${settings.servicePhone}，否则可能会产生每日持续的扣款。`,
    createBill({ crlInfo, buyJqx }) {
      const { tip1, tip2, tb_money, yc_money, jqx_money, total_money, have_coupon, coupon_money, coupon_guid } =
        crlInfo!;
      const hasCompulsory = buyJqx === 'YES';
      return {
        ...createUsageRows(tip1, tip2),
        subtotal: [
          ['投保金额(商业险)', formatYuan(tb_money)],
          ['预存金额', formatYuan(yc_money)],
          ['投保金额(交强险)', hasCompulsory ? formatYuan(jqx_money) : undefined],
          ['优惠券', hasCompulsory && have_coupon === 'YES' ? textIfAny`-¥${coupon_money}元` : undefined],
        ],
        amount: 0,
        total: total_money,
        orderFields: {
          bxType: 'CRL',
          bntMoney: 0,
          bntDay: 0,
          obdType: settings.deviceModel,
          waitPayMoney: '0',
          tb_money,
          coupon_guid,
        },
      };
    },
  },
};
