import type { PayOrderInfo, PayWay } from '@/widget/script/pay';
import type { YesNo } from '@/widget/script/url';

export type RechargeKind = 'oil' | 'tel' | 'power';
/** An offer that new users can share. */
export interface RechargeShare {
  title: string;
  content: string;
  img: string;
  url: string;
  id: string;
}
export interface RechargeTips {
  /** The user's cash coupon for this kind, in yuan. */
  money: number | string;
  /** Hint below the amounts. */
  msg: string;
  /** New users: an offer to share. Others: a text, perhaps with HTML. */
  content: RechargeShare | string;
  /** URL of the rules for new users. */
  xuzhi?: string;
}
interface RechargeTipsReply {
  is_new: YesNo;
  /** Whether a fuel card can be charged with 500 yuan. */
  is_500?: YesNo;
}

interface RechargeOrder {
  user_guid: string;
  money: number;
  tel: string;
  name: string;
  card: string;
  payType: PayWay;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'My/myYouka'(sent: {
      user_guid: string;
    }): RawReply<RechargeTipsReply & { status?: number; msg?: Partial<Record<RechargeKind, RechargeTips>> }>;
    'My/recharge'(sent: RechargeOrder & { type: 'OIL' | 'TEL' }): PayOrderInfo;
    'My/c_power_order'(
      sent: RechargeOrder & { type: 'POWER'; province: string; city: string; area: string },
    ): PayOrderInfo;
  }
}
