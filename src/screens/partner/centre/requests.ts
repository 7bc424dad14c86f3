/** A button of the partner centre, chosen by the server. */
export interface PartnerButton {
  /** The button's id. */
  name: string;
  title: string;
  /** The icon's file name. */
  img: string;
  /** Text that a tap on the button `YAJIN` (保证金) shows. */
  content?: string;
}

/** Warrior group (勇士组): deposit due, in assessment, passed, failed. */
export type WarriorState = 'zhifu' | 'checking' | 'success' | 'fail';

export interface PartnerHome {
  user: {
    name: string;
    /** The role, such as "合伙人". */
    user_type: string;
    /** NO until the deposit is paid, and again after a failed assessment. */
    is_yongshi: string;
  };
  yongshiStatus: WarriorState;
  /** Formatted amounts in yuan. */
  income: { monthIncome: string; incomeTotal: string; wait: string; income: string };
  /** YES: the user holds city shares. `city_my_fix`: their earnings. */
  holer_show: string;
  city_my_fix?: string;
  btn: { gongneng: PartnerButton[] };
}

interface Invited {
  name: string;
  date: string;
}
/** A partner's progress in the invitation campaign. */
export interface PartnerProgress {
  /** YES: the user takes part. */
  display: string;
  /** Progress from 0 to 1: invited partners, invited members, time. */
  partner_percent: number;
  vip_percent: number;
  end_day_percent: number;
  partner_num: number;
  vip_num: number;
  /** Days left. */
  end_day: number;
  is_end: string;
  intr: string;
  vip: Invited[];
  partner: Invited[];
  /** YES: reward earned. `…_still`: people still to be invited. */
  is_complete: string;
  vip_num_still: number;
  partner_num_still: number;
  /** NEW: a recent partner. */
  partner_type: string;
  /** Three lines on the rewards. */
  tip: string[];
  /** URL of the details page. */
  html: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Partner/index'(sent: { userGuid: string }): PartnerHome;
    'partner/partner_progress'(sent: { user_guid: string }): PartnerProgress;
  }
}
