/** A motorway toll that was deducted. */
export interface EtcDeductionRecord {
  request_id: string;
  /** In seconds. */
  deduction_time: number;
  /** In yuan. */
  amount: number;
  long: number;
  lat: number;
}

/** What the list hands on of one toll. */
export interface TollParam { request_id: string; consume: string; lon: string; lats: string; deduction_time: string }

export interface EtcBanner {
  /** The whole address of the picture. */
  banner: string;
  is_login: 'YES' | 'NO';
  type: 'PAGE' | 'URL';
  /** The window, the page of that window, and the page in it. */
  fun_name: string;
  win_name: string;
  page: string;
  title: string;
  url: string;
}

declare module '@/widget/script/url' {
  interface DashcamCloud {
    /** A page of the tolls, the newest first. */
    'Device/etcDeductionRecord'(sent: { eye_device_id: string; offset: number; limit: number }): { rows?: EtcDeductionRecord[] };
    /** Takes ids joined by commas. */
    'DELETE Device/etcDeductionRecord'(sent: { eye_device_id: string; request_id: string }): object;
  }
  interface UserService {
    'App/etcBanner'(): Bare<EtcBanner[]>;
    /** The screenshot that proves an activated ETC account, and both sides of the licence. `etc_btn`: a screenshot is still expected. */
    'Custom/sel_img'(sent: { user_guid: string }): { etc: string; xsz1: string; xsz2: string; etc_btn: 'YES' | 'NO' };
    'Custom/upl_img'(sent: { user_guid: string; type: 'ETC'; etc: string }): object;
  }
}
