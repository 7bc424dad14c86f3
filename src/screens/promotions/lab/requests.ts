/** `etime`: end, `xt_time`: current server time, both in seconds. */
export interface LabActivityInfo {
  name: string;
  user_num: number;
  money_count: string;
  banner: string;
  etime: number;
  xt_time: number;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Laboratory/getActiveInfo'(sent: { user_guid: string }): { data: LabActivityInfo };
    'Laboratory/joinActive'(sent: { user_guid: string }): object;
  }
}
