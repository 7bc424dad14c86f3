import type { YesNo } from '@/widget/script/url';

type Yuan = number | string;

/** Data of a member's personal report. */
export interface SrbReportData {
  share_code: string;
  /** Dates such as 2026-12-08. */
  join_time: string;
  danger_time: string;
  /** The member's place in the order of joining. */
  rank: number;
  days: number;
  /** NO: the member has never asked for aid. */
  is_danger: YesNo;
  repair_num: number;
  economize_money: Yuan;
  /** The damaged parts, joined by commas. */
  user_positon: string;
  user_detail: string;
  business_comname: string;
  repair_hours: number | string;
  help_num: number;
  ave_money: Yuan;
  total_economize_money: Yuan;
  year_money: Yuan;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Repair/user_data'(sent: { user_guid: string }): SrbReportData;
  }
}
