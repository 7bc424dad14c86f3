import type { PayWay, WxPayOrderInfo } from '@/widget/script/pay';
import type { RankOrder } from '../promotion/requests';

/** The diploma of the training: missing, passed, being looked at, or refused. */
export type DiplomaState = 'weiwanshan' | 'yiwanshan' | 'shenhezhong' | 'shibai';

export interface WarriorStatus {
  /** The month of the assessment, from and to. */
  warrior_stime: string;
  warrior_etime2: string;
  /** Partners brought in so far. */
  warrior_num: number | string;
  /** Seconds left. */
  shen_miao: number;
  biye_status: DiplomaState;
  /** Why the assessment failed. */
  error_info: string;
}

/** What the status page opens its forms with, beside its own place. */
export interface DiplomaParam { biyeStatus?: DiplomaState }

declare module '@/widget/script/url' {
  interface UserService {
    'Partner/warStatus'(sent: { userGuid: string }): WarriorStatus;
    /** The name that was handed in, the phone number and the photo of the diploma. */
    'Partner/warInfoBack'(sent: { userGuid: string }): { agent_name: string; tel: string; img: string };
    'Partner/warInfoSave'(sent: { userGuid: string; agentName: string; img: string }): object;
    'Partner/addYsz'(sent: { userGuid: string; payType: PayWay }): RankOrder & { order_info: string | WxPayOrderInfo };
  }
}
