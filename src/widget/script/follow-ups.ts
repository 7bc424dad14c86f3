import { store } from '@/engine/store';
import { InsuranceGoodsCodes, type PayOrderInfo } from './pay';
import { settings } from './settings';
import { _getApi, type More } from './url';

interface Report { accepted?: true; refusal?: string }
const reportOf = (reply: { reason?: string; errormsg?: string; msg?: string } | undefined, code: number | undefined): Report | undefined =>
  reply && (code === 0 ? { accepted: true } : { refusal: reply.reason ?? reply.errormsg ?? reply.msg ?? '' });

/** What belongs to a paid order besides its summary. */
export interface FollowUp {
  /** Takes away: the line with the goods, the service line, the reward for sharing. */
  without?: ('goods' | 'service' | 'share')[];
  shows?: 'topUp' | 'memberCentre' | 'rescue' | 'paintOrder' | 'cityShare';
  /** The insurance centre reads its figures again. */
  refreshesInsurance?: true;
  /** The page that paid shows the result itself. */
  closes?: true;
  /** Tells the partner, who may refuse. Settles with nothing when no answer came. */
  settles?: (order: PayOrderInfo, more?: Pick<More, 'unseen' | 'changes'>) => Promise<Report | undefined>;
}

/** Should the partner refuse, the money goes back to the wallet. */
const touched = ['My/myOrder', 'My/zova', 'My/myIndex'] as const;

const insurance: FollowUp = { without: ['share'], refreshesInsurance: true };

const followUps: Record<string, FollowUp> = {
  MEM: { shows: 'memberCentre' },
  JY: { without: ['share'], shows: 'rescue' },
  SRB: { without: ['service'] },
  CQ: { shows: 'paintOrder' },
  csyys: { without: ['goods', 'service'], shows: 'cityShare' },
  JSHHR: { without: ['share'] },
  JSYSZ: { without: ['share'] },
  CHONG: { ...insurance, closes: true },
  ...Object.fromEntries(InsuranceGoodsCodes.map(code => [code, insurance])),
  YK: {
    without: ['share'], shows: 'topUp',
    async settles({ orderNum }, more) {
      const reply = await _getApi('', 'Juhe/recharge', { order_num: orderNum }, 'NO', { changes: [...touched, 'My/youkaInfo'], ...more });
      return reportOf(reply, reply?.error_code);
    },
  },
  WZ: {
    without: ['share'],
    async settles({ orderNum, orderid = '', payMoney }, more) {
      const reply = await _getApi('', 'Cxy/orderPay', { order_num: orderNum, orderid, order_amount: payMoney, user_guid: store.get('userGuid') ?? '' }, 'NO', { changes: [...touched, 'My/wzInfo'], ...more });
      return reportOf(reply, reply?.code);
    },
  },
  NJ: {
    without: ['share'],
    async settles({ orderNum, is_coupon }, more) {
      if (is_coupon !== 'NO' || !settings.inspectionPath) return {};
      const reply = await _getApi('', settings.inspectionPath as 'Cartrial/settle', { order_num: orderNum }, 'NO', { changes: [...touched, 'My/yearCheckInfo'], ...more });
      return reportOf(reply, reply?.code);
    },
  },
};

export const followUpOf = ({ goods = '' }: PayOrderInfo) => followUps[goods] ?? {};

/** Whether the service that carries out an order has it as paid. Of a payment from the wallet it hears by this. Pages that read again after a refusal would ask again, so none does. */
export const isAccepted = async (order: PayOrderInfo) =>
  order.payType === 'BAGEPAY' && (await followUpOf(order).settles?.(order, { unseen: true, changes: [] }))?.accepted === true;
