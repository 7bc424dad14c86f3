import { formatDate } from '@/widget/script/dates';
import type { Examples } from '../example-types';
import type { insurance } from './pages';
import type { ElectronicPolicy, Renewal } from './policies/requests';
import type {
  InsuranceOrder,
  CompulsoryQuote,
  CorluneOffer,
  PackageDraft,
  PackageChoice,
  PackageOrder,
  QuoteDetail,
  QuotedPolicy,
} from './purchase/requests';
import type { CoverageChoice, QuoteDraft } from './quote/requests';

const DAY_MS = 86_400_000;
const quotedAt = Date.now() - DAY_MS / 12;
/** Quotes are valid for a day. */
const quotedUntil = formatDate(quotedAt + DAY_MS);

const car: QuoteDraft = {
  id: '1',
  car_guid: 'car-1',
  car_num: '川A8Z66K',
  car_pro: '远途',
  car_pro_sub: 'M7',
  pro_logo: 'brand/远途.png',
  car_model: '远途牌YT6470',
  car_auth: 'YES',
  obd: 'KV2026110823',
  route: '36',
  wz: '2',
  danger: '1',
  owner: '林知夏',
  owner_idcard: '510104199203151220',
  engine_num: 'E4T15B20883',
  frame_num: 'LYT64708XN1006621',
  reg_time: formatDate(Date.now() - 1682 * DAY_MS, 'DATENO'),
  fz_time: formatDate(Date.now() - 1680 * DAY_MS, 'DATENO'),
  authimg: 'card/licence-front.png',
  authimg2: 'card/licence-back.png',
};
const fullDraft: QuoteDraft = {
  ...car,
  isMotion: 'YES',
  oldBx: '川盾财险',
  isTrans: 'NO',
  carType: 'PERSON',
  cityCode: '510100',
  comNum: 1,
  totalComNum: 5,
  comList: [{ id: '1', prvId: 'PRV001', bx_name: '安途财险', source: 25, is_top: 'YES' }],
};
const group = { carGuid: 'car-1', groupNum: '20260001' };

const coverages: CoverageChoice = {
  csx: 'YES',
  dqx: 'NO',
  szx: 'YES',
  szx_m: '200万',
  sjx: 'YES',
  sjx_m: '5万',
  ckx: 'YES',
  ckx_m: '5万',
  bjmp: 'NO',
  blx: 'NO',
  blx_m: '国产',
  hhx: 'NO',
  hhx_m: '0.2万',
  jjrfb: 'YES',
  zrx: 'NO',
  ssx: 'NO',
  tyx: 'NO',
  zxc: 'NO',
};
const editable: CoverageChoice & { jqx_ccs: 'YES' } = { ...coverages, jqx_ccs: 'YES', blx: 'YES', blx_m: '进口' };

const quote: QuotedPolicy = {
  ...coverages,
  guid: 'quote-20260001-1',
  car_guid: 'car-1',
  car_num: '川A8Z66K',
  owner: '林知夏',
  bx_name: '安途财险',
  status: 'WAIT',
  bao_date: Math.floor(quotedAt / 1000),
  user_bx_type: 'JQX_FDL',
  csx_p: '1785.60',
  szx_p: '1392.00',
  sjx_p: '39.36',
  ckx_p: '99.84',
  jjrfb_p: '65.28',
  jqx_p: '855.00',
  jqx_ccs_p: '360.00',
  now_pay_jqx: '1215.00',
  fpj_money: '3382.08',
  price_year: '3382.08',
  lmk_driver_money: '12.97',
  lmk_nodriver_money: '3.71',
  lmk_deposit: '500.00',
  bnt_driver_money: '10.19',
};
const insured = { car_num: '川A8Z66K', car_jqx: 'NO', car_bx: 'NO' } as const;
const createPackageChoice = (baoType: PackageChoice['baoType']): PackageChoice => ({
  bxInfo: quote,
  car: insured,
  baoType,
});

const corlune: CorluneOffer = {
  is_crl: 'YES',
  have_obd: 'YES',
  tip1: '14.83',
  tip2: '1.85',
  tip3: '车不开，几乎不花钱',
  tip4: '预存金额用于每日扣费，可随时充值',
  tip5: '每日最多扣费一次',
  tip6: '保障范围与全年商业险一致',
  tip7: '需要MireloKelvard保持在线',
  obd_money: '419.00',
  tb_money: '338.21',
  yc_money: '300.00',
  jqx_money: '1215.00',
  total_money: '1773.21',
  have_coupon: 'YES',
  coupon_money: '80.00',
  coupon_guid: 'coupon-BX20268810',
};
const corluneChoice = {
  crsData_other: { bxInfo: quote, car: insured, pastDate: quotedUntil.slice(5, 16) } as QuoteDetail,
  crsData: corlune,
};

const jqxInfo: CompulsoryQuote = {
  order_num: 'JQ202600011',
  car_num: '川A8Z66K',
  car_type: 'PERSON',
  istrans: 'NO',
  owner: '林知夏',
  owner_idcard: '510104199203151220',
  bx_name: '安途财险',
  jqx_p: '855.00',
  jqx_ccs_p: '360.00',
  now_pay_jqx: '1215.00',
  bj_start_time: formatDate(quotedAt),
  bj_end_time: quotedUntil,
  id_auth: 'YES',
};
const draft: PackageDraft = {
  bxInfo: quote,
  carNum: '川A8Z66K',
  buyJqx: 'YES',
  jqxInfo,
  obdBuy: 'NO',
  obdType: 'KELVARD-1',
  obdPrice: '419.00',
};
const drafts = {
  year: { ...draft, bxType: 'YEAR' },
  lumisk: { ...draft, bxType: 'LMK', buyJqx: 'NO', jqxInfo: '' },
  brontel: { ...draft, bxType: 'BNT', obdBuy: 'YES', bxBill: { bntDay: '90', bntMoney: '899.10', dayMoney: '9.99' } },
  corlune: { ...draft, crlInfo: corlune, mlkd: 'NO' },
} satisfies Record<string, PackageDraft>;

const order: PackageOrder = {
  orderNum: 'BX20261223001',
  carGuid: 'car-1',
  buyType: 'LMK',
  obd: { obdBuy: 'YES', obdPrice: '419.00' },
  jqx: { buyJqx: 'YES', nowPay: '1215.00' },
  bx: { bxDeposit: '500.00', bxPayMoney: '500.00' },
};
const orders = {
  lumisk: { ...order, status: 200, winName: 'root' },
  corlune: {
    ...order,
    buyType: 'LAD',
    obd: { obdBuy: 'NO', obdPrice: '0.00' },
    tb_money: '338.21',
    yc_money: '300.00',
    total_money: '1773.21',
    have_coupon: 'YES',
    coupon_money: '80.00',
  },
} satisfies Record<string, InsuranceOrder & { status?: number; winName?: string }>;

const renewal: Renewal = {
  xuInfo: { buyDay: '90', disMoney: '864.90', dayMoney: '9.61' },
  bxOrder: { order_num: 'BX20261223002', car_guid: 'car-of-p2', cz_money: '864.90' },
};
const electronic: ElectronicPolicy = {
  ...coverages,
  order_num: 'BXP1',
  car_num: '川A5D22Q',
  owner: '林知夏',
  owner_idcard: '510104199203151220',
  bx_name: '川盾财险',
  bx_start_date: '2026-11-13',
  bx_num: 'SY2026880101',
  bao_type: 'LMK',
  drive_price: '12.60',
  nodrive_price: '3.20',
  buy_day: 365,
  cz_money: '500.00',
  bxDeposit: '500.00',
  sign_img: 'sign-林知夏.png',
};

export const insuranceExamples: Examples<typeof insurance> = {
  'bx-index': { name: 'bxIndex', title: '在线报价' },
  zizhuBx: { title: '自主报价' },
  'car-info-comfirm': { name: 'carInfoComfirm', title: '确认车辆信息', data: car },
  'bx-bdinfo': { name: 'bxBdInfo', title: '确认车辆信息', data: car },
  'bx-company-list': { name: 'bxCompanyList', title: '选择保险公司', data: fullDraft },
  'bx-type-list': { name: 'bxTypeList', title: '选择险种', data: fullDraft },
  'bx-type-list_new': { title: '选择险种', data: editable },
  'car-owner': {
    name: 'carOwner',
    title: '车辆所有人',
    data: group,
    variants: { missing: { as: 'merchant', data: { carGuid: 'car-4', groupNum: '1' } } },
  },
  'bx-bj-complete': { name: 'bxBjComplete', title: '车险报价', data: group },
  'bx-log-list': { name: 'bxLogList', title: '车险报价单' },
  'bx-bj-list': { name: 'bxBjList', title: '车险报价单', data: group },
  'bx-bj-info': { name: 'bxBjInfo', title: '报价单详情', data: { bxLogGuid: 'quote-20260001-1' } },
  'bx-buy-year': { name: 'bxBuyYear', title: '一次性支付保单', data: createPackageChoice('YEAR') },
  'bx-buy-lmk': { name: 'bxBuyLmk', title: 'Lumisk投保单', data: createPackageChoice('LMK') },
  'bx-buy-bnt': { name: 'bxBuyBnt', title: 'Brontel投保单', data: createPackageChoice('BNT') },
  'bx-buy-crl': { name: 'bxBuyCrl', title: 'Corlune', data: corluneChoice },
  'public/bnt-day-set': { name: 'bntDaySet', title: '选择充费天数', data: { win: 'root', fra: '', priceDay: '10.19' } },
  'bx-year-show': { name: 'bxYearShow', title: '全年商业险', data: drafts.year },
  'bx-lmk-show': { name: 'bxLmkShow', title: 'Lumisk商业险', data: drafts.lumisk },
  'bx-bnt-show': { name: 'bxBntShow', title: 'Brontel商业险', data: drafts.brontel },
  'bx-crl-show': { name: 'bxCrlShow', title: 'Corlune商业', data: drafts.corlune },
  'bx-jqx-show': { name: 'bxJqxShow', title: '交强险保单', data: { bxLogGuid: 'quote-20260001-1', carGuid: 'car-1' } },
  'pay-bx': { name: 'payBx', title: '在线支付', data: orders.lumisk },
  'pay-crl': { name: 'payBx', title: '在线支付', data: orders.corlune },
  'my-bx': { name: 'myBx', title: '我的保险', data: '' },
  'bx-info': { name: 'bxInfo', title: '商业险', data: { car_guid: 'car-of-p3' } },
  'bx-run': {
    name: 'bxRun',
    title: '商业险',
    data: { baoType: 'BNT', bxGuid: 'p2' },
    variants: { lumisk: { data: { baoType: 'LMK', bxGuid: 'p1' } } },
  },
  'bx-money-list': { name: 'bxMoneyList', title: '费用明细', data: { bxGuid: 'p1' } },
  'bx-list': { name: 'bxList', title: '电子保单', data: electronic },
  'jqx-info': { name: 'jqxinfo', title: '交强险车船税', data: { car_guid: 'car-of-p5', order_num: 'BXP5' } },
  'bx-xu-bao': { name: 'bxXubao', title: 'Brontel续保', data: { bxGuid: 'p2', carNum: '川A9K03M' } },
  'bx-xubao-pay': { name: 'buy', title: 'Brontel商业险', data: renewal },
  'ds-index': { name: 'dsIndex', title: 'MireloRavonne' },
  'ds-info': {
    name: 'dsInfo',
    title: 'Ravonne详情',
    data: { status: 'YBD', order_num: 'RVN20260001', name: '林知夏', cardnum: '6228260000202611' },
    variants: { bought: { data: { status: 'YFH', order_num: 'RVN20260002', name: '', cardnum: '' } } },
  },
  'ds-activation': { name: 'dsActivation', title: '激活Ravonne', data: '' },
};
