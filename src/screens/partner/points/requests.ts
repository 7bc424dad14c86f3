interface Invited { name: string; date: string }

/** How far a partner has come in the reward campaign. The centre hands it on whole. */
export interface PartnerProgress {
  /** The user takes part. */
  display: 'YES' | 'NO';
  /** Shares from 0 to 1: of the invitations that the reward needs, and of the campaign's time. */
  partner_percent: number;
  vip_percent: number;
  end_day_percent: number;
  partner_num: number;
  vip_num: number;
  /** Days left. */
  end_day: number;
  is_end: 'YES' | 'NO';
  /** Introduces the user's own campaign. */
  intr: string;
  vip: Invited[];
  partner: Invited[];
  /** The reward is earned. */
  is_complete: 'YES' | 'NO';
  /** How many are still missing. */
  vip_num_still: number;
  partner_num_still: number;
  /** A new partner, or an established one. */
  partner_type: 'NEW' | 'OLD';
  /** The three rewards. */
  tip: string[];
  /** The address of the campaign's web page. */
  html: string;
}

export interface EtcOrder { create_time: string; user_name: string; tel: string; money: string }

declare module '@/widget/script/url' {
  interface UserService {
    'partner/partner_progress'(sent: { user_guid: string }): PartnerProgress | { display: 'NO' };
    'Partner/myPoint'(sent: { userGuid: string; page: number }): { total_point: string; list: { tip: string; time: string; point: number | string }[] };
    'Partner/myEtcOrder'(sent: { userGuid: string }): { list: EtcOrder[] };
  }
}
