import type { PayWay, WxPayOrderInfo } from '@/widget/script/pay';
import type { RankOrder } from '../promotion/requests';

/** State of the training diploma: missing, accepted, in review, rejected. */
export type DiplomaState = 'weiwanshan' | 'yiwanshan' | 'shenhezhong' | 'shibai';

interface WarriorStatus {
  /** Start and end of the assessment. */
  warrior_stime: string;
  warrior_etime2: string;
  /** Partners invited so far. */
  warrior_num: number | string;
  /** Seconds left. */
  shen_miao: number;
  biye_status: DiplomaState;
  /** Why the assessment failed. */
  error_info: string;
}

/** Parameter of the page on which a partner hands in the diploma or looks at it. */
export interface DiplomaParam {
  biyeStatus?: DiplomaState;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Partner/warStatus'(sent: { userGuid: string }): WarriorStatus;
    /** The name and the diploma photo that were handed in, and the user's phone number. */
    'Partner/warInfoBack'(sent: { userGuid: string }): { agent_name: string; tel: string; img: string };
    'Partner/warInfoSave'(sent: { userGuid: string; agentName: string; img: string }): object;
    'Partner/addYsz'(sent: { userGuid: string; payType: PayWay }): RankOrder & { order_info?: string | WxPayOrderInfo };
  }
}
