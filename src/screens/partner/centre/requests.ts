/** One function of the partner centre, as the server chooses it. */
export interface PartnerButton {
  /** Which function it is. */
  name: string;
  title: string;
  /** The icon's file name. */
  img: string;
  /** What the key "YAJIN" tells. */
  content?: string;
}

/** Where a partner stands with the warrior group: the deposit is due, the month of the assessment runs, or how it ended. */
export type WarriorState = 'zhifu' | 'checking' | 'success' | 'fail';

export interface PartnerHome {
  user: {
    name: string;
    /** "合伙人" or another role in words. */
    user_type: string;
    /** NO until the deposit is paid, and again after a failed assessment. */
    is_yongshi: string;
  };
  yongshiStatus: WarriorState;
  /** In yuan, ready to be shown. */
  income: { monthIncome: string; incomeTotal: string; wait: string; income: string };
  /** YES for whoever holds shares of a city; the figure is what these have earned. */
  holer_show: string;
  city_my_fix?: string;
  btn: { gongneng: PartnerButton[] };
}

interface Invited { name: string; date: string }
/** How far a partner has come in the campaign that rewards invitations. */
export interface PartnerProgress {
  /** YES: the user takes part. */
  display: string;
  /** How much of the goals, and of the time, has been reached: from 0 to 1. */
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
  /** Whether the reward has been earned, and how many are missing until then. */
  is_complete: string;
  vip_num_still: number;
  partner_num_still: number;
  /** NEW, or a partner for longer. */
  partner_type: string;
  /** Three lines on the rewards. */
  tip: string[];
  /** The web page with all details. */
  html: string;
}

declare module '@/widget/script/url' {
  interface UserService {
    'Partner/index'(sent: { userGuid: string }): PartnerHome;
    'partner/partner_progress'(sent: { user_guid: string }): PartnerProgress;
  }
}
