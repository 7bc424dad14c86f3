import { InsuranceGoodsCodes, type PayOrderInfo } from './pay';
import { settings } from './settings';
import { _getApi, type RequestOptions } from './url';
import { userGuid } from './user';

interface ProviderReply {
  accepted?: true;
  refusal?: string;
  /** The user service has refused by itself, and may not have asked the provider. */
  isUnasked?: true;
}
/** Only the provider's own replies have a `code`. */
function toProviderReply(
  reply: { reason?: string; errormsg?: string; msg?: string } | undefined,
  code: number | undefined,
): ProviderReply | undefined {
  if (!reply) return undefined;
  if (code === undefined) return { isUnasked: true };
  return code === 0 ? { accepted: true } : { refusal: reply.reason || reply.errormsg || reply.msg || '' };
}

/** What follows the payment of an order: what the result page shows and does, by goods code. */
interface PaymentFollowUp {
  /** Parts to hide: the goods, the customer service line, the sharing reward. */
  hiddenParts?: ('goods' | 'service' | 'share')[];
  extraPart?: 'topUp' | 'memberCentre' | 'rescue' | 'paintOrder' | 'cityShare';
  /** Reloads the insurance centre. */
  refreshesInsurance?: true;
  /** Closes all windows above the start page. */
  closesAllWindows?: true;
  /** Tells the provider that carries out the order that it is paid. `undefined` if no reply came. */
  reportToProvider?: (
    order: PayOrderInfo,
    options?: Pick<RequestOptions, 'isSilent' | 'changes'>,
  ) => Promise<ProviderReply | undefined>;
}

/** Paths to reload, as a refusal refunds the wallet. */
const changedPaths = ['My/myOrder', 'My/zova', 'My/myIndex'] as const;

const insurance: PaymentFollowUp = { hiddenParts: ['share'], refreshesInsurance: true };

const followUps: Record<string, PaymentFollowUp> = {
  MEM: { extraPart: 'memberCentre' },
  JY: { hiddenParts: ['share'], extraPart: 'rescue' },
  SRB: { hiddenParts: ['service'] },
  CQ: { extraPart: 'paintOrder' },
  csyys: { hiddenParts: ['goods', 'service'], extraPart: 'cityShare' },
  JSHHR: { hiddenParts: ['share'] },
  JSYSZ: { hiddenParts: ['share'] },
  CHONG: { ...insurance, closesAllWindows: true },
  ...Object.fromEntries(InsuranceGoodsCodes.map(code => [code, insurance])),
  YK: {
    hiddenParts: ['share'],
    extraPart: 'topUp',
    async reportToProvider({ orderNum }, options) {
      const reply = await _getApi(
        'Juhe/recharge',
        { order_num: orderNum },
        { loader: false, changes: [...changedPaths, 'My/youkaInfo'], ...options },
      );
      return toProviderReply(reply, reply?.error_code);
    },
  },
  WZ: {
    hiddenParts: ['share'],
    async reportToProvider({ orderNum, order_id = '', orderid = order_id, payMoney }, options) {
      const reply = await _getApi(
        'Cxy/orderPay',
        { order_num: orderNum, orderid, order_amount: payMoney, user_guid: userGuid() },
        { loader: false, changes: [...changedPaths, 'My/wzInfo'], ...options },
      );
      return toProviderReply(reply, reply?.code);
    },
  },
  NJ: {
    hiddenParts: ['share'],
    async reportToProvider({ orderNum, is_coupon }, options) {
      if (is_coupon !== 'NO' || !settings.inspectionPath) return {};
      const reply = await _getApi(
        settings.inspectionPath as 'Cartrial/settle',
        { order_num: orderNum },
        { loader: false, changes: [...changedPaths, 'My/yearCheckInfo'], ...options },
      );
      return toProviderReply(reply, reply?.code);
    },
  },
};

export const getPaymentFollowUp = ({ goods = '' }: PayOrderInfo) => followUps[goods] ?? {};

/**
 * Tells the provider that the wallet has paid; true if it accepts the order. Refreshes no page, since pages would call
 * this again.
 */
export const reportWalletPayment = async (order: PayOrderInfo) =>
  order.payType === 'BAGEPAY' &&
  (await getPaymentFollowUp(order).reportToProvider?.(order, { isSilent: true, changes: [] }))?.accepted === true;
