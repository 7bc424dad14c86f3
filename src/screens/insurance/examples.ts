import type { ElectronicPolicy, Renewal } from './policies/requests';
import type { BxPayOrder, CompulsoryQuote, CorluneOffer, OfferDraft, PackageChoice, PackageOrder, QuoteDetail, QuotedPolicy } from './purchase/requests';
import type { CoverageChoice, QuoteDraft } from './quote/requests';

/** What the pages are opened with when they are tried alone: the first quote of the owner's first car. */
export const asker = { winName: 'root', frameName: '', str: 'OLD' };
export const car: QuoteDraft = {
  id: '1', car_guid: 'car-1', car_num: '川A8Z66K', car_pro: '远途', car_pro_sub: '远途 M7', pro_logo: 'brand/远途.png', car_model: '远途牌YT6470', car_auth: 'YES',
  obd: 'KV2026110823', route: '36', wz: '2', danger: '1', owner: '林知夏', owner_idcard: '510104199203151220', engine_num: 'E4T15B20883', frame_num: 'LYT64708XN1006621',
  reg_time: '2022-05-18', fz_time: '2022-05-20', authimg: 'card/licence-front.png', authimg2: 'card/licence-back.png',
};
export const asked: QuoteDraft = {
  ...car, isMotion: 'YES', oldBx: '川盾财险', isTrans: 'NO', carType: 'PERSON', cityCode: '510100', comNum: 1, totalComNum: 5,
  comList: [{ id: '1', prvId: 'PRV001', bx_name: '安途财险', source: 25, is_top: 'YES' }],
};
export const group = { carGuid: 'car-1', groupNum: '20260001' };

const coverages: CoverageChoice = {
  csx: 'YES', dqx: 'NO', szx: 'YES', szx_m: '200万', sjx: 'YES', sjx_m: '5万', ckx: 'YES', ckx_m: '5万', bjmp: 'NO',
  blx: 'NO', blx_m: '国产', hhx: 'NO', hhx_m: '0.2万', jjrfb: 'YES', zrx: 'NO', ssx: 'NO', tyx: 'NO', zxc: 'NO',
};
export const editable = { ...coverages, jqx_ccs: 'YES', blx: 'YES', blx_m: '进口' };

const quote: QuotedPolicy = {
  ...coverages, guid: 'quote-20260001-1', car_guid: 'car-1', car_num: '川A8Z66K', owner: '林知夏', bx_name: '安途财险', status: 'WAIT', bao_date: 1797984000, user_bx_type: 'JQX_FDL',
  csx_p: '1785.60', szx_p: '1392.00', sjx_p: '39.36', ckx_p: '99.84', jjrfb_p: '65.28', jqx_p: '855.00', jqx_ccs_p: '360.00', now_pay_jqx: '1215.00', fpj_money: '3382.08',
  price_year: '3382.08', lmk_driver_money: '12.97', lmk_nodriver_money: '3.71', lmk_deposit: '500.00', bnt_driver_money: '10.19',
};
const insured = { car_num: '川A8Z66K', car_jqx: 'NO', car_bx: 'NO' } as const;
export const offerOf = (baoType: PackageChoice['baoType']): PackageChoice => ({ bxInfo: quote, car: insured, baoType });

const corlune: CorluneOffer = {
  is_crl: 'YES', have_obd: 'YES', tip1: '14.83', tip2: '1.85', tip3: '车不开，几乎不花钱', tip4: '预存金额用于每日扣费，可随时充值', tip5: '每日最多扣费一次',
  tip6: '保障范围与全年商业险一致', tip7: '需要MireloKelvard保持在线', obd_money: '419.00', tb_money: '338.21', yc_money: '300.00', jqx_money: '1215.00', total_money: '1773.21',
  have_coupon: 'YES', coupon_money: '80.00', coupon_guid: 'coupon-BX20268810',
};
export const corluneChoice = { crsData_other: { bxInfo: quote, car: insured, pastDate: '12-24 02:00' } as QuoteDetail, crsData: corlune };

const jqxInfo: CompulsoryQuote = {
  order_num: 'JQ202600011', car_num: '川A8Z66K', car_type: 'PERSON', istrans: 'NO', owner: '林知夏', owner_idcard: '510104199203151220', bx_name: '安途财险',
  jqx_p: '855.00', jqx_ccs_p: '360.00', now_pay_jqx: '1215.00', bj_start_time: '2026-12-23 02:00:00', bj_end_time: '2026-12-24 02:00:00', id_auth: 'YES',
};
const draft: OfferDraft = { bxInfo: quote, carNum: '川A8Z66K', buyJqx: 'YES', jqxInfo, obdBuy: 'NO', obdType: 'KELVARD-1', obdPrice: '419.00' };
export const drafts = {
  year: { ...draft, bxType: 'YEAR' },
  lumisk: { ...draft, bxType: 'LMK', buyJqx: 'NO', jqxInfo: '' },
  brontel: { ...draft, bxType: 'BNT', obdBuy: 'YES', bxBill: { bntDay: '90', bntMoney: '899.10', dayMoney: '9.99' } },
  corlune: { ...draft, crlInfo: corlune, mlkd: 'NO' },
} satisfies Record<string, OfferDraft>;

const order: PackageOrder = {
  orderNum: 'BX20261223001', carGuid: 'car-1', buyType: 'LMK', obd: { obdBuy: 'YES', obdPrice: '419.00' }, jqx: { buyJqx: 'YES', nowPay: '1215.00' }, bx: { bxDeposit: '500.00', bxPayMoney: '500.00' },
};
export const orders = {
  lumisk: { ...order, status: 200, winName: 'root' },
  corlune: { ...order, buyType: 'LAD', obd: { obdBuy: 'NO', obdPrice: '0.00' }, tb_money: '338.21', yc_money: '300.00', total_money: '1773.21', have_coupon: 'YES', coupon_money: '80.00' },
} satisfies Record<string, BxPayOrder & { status?: number; winName?: string }>;

export const renewal: Renewal = { xuInfo: { buyDay: '90', disMoney: '864.90', dayMoney: '9.61' }, bxOrder: { order_num: 'BX20261223002', car_guid: 'car-of-p2', cz_money: '864.90' } };
export const electronic: ElectronicPolicy = {
  ...coverages, order_num: 'BXP1', car_num: '川A5D22Q', owner: '林知夏', owner_idcard: '510104199203151220', bx_name: '川盾财险', bx_start_date: '2026-11-13', bx_num: 'SY2026880101',
  bao_type: 'LMK', drive_price: '12.60', nodrive_price: '3.20', buy_day: 365, cz_money: '500.00', bxDeposit: '500.00', sign_img: 'sign-林知夏.png',
};
