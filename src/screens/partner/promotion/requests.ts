import type { PayWay } from '@/widget/script/pay';

/** An order for a rank of the partner programme. */
export interface RankOrder {
  order_num: string;
  money: string;
  add_time: string;
  /** Growth and red packets, for buying or sharing. */
  grow: string;
  bam: string;
  share_grow: string;
  share_bam: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** YES: identity verified. WAIT: being checked. */
    'Partner/userAuth'(sent: { userGuid: string }): { user_card_auth?: string };
    'Partner/addPartner'(sent: { userGuid: string; payType: PayWay; edition: '' }): RankOrder;
    'Partner/updateCity'(sent: { userGuid: string; cityName: string; cityCode: string }): object;
  }
}
