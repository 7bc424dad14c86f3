import type { YesNo } from '@/widget/script/url';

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

/** Parameter of a toll's pages. */
export interface TollParam {
  request_id: string;
  consume: string;
  lon: string;
  lats: string;
  deduction_time: string;
}

export interface EtcBanner {
  /** Complete URL of the picture. */
  banner: string;
  is_login: YesNo;
  type: 'PAGE' | 'URL';
  /** Name of the window. `win_name` is its page, and `page` the page inside it. */
  fun_name: string;
  win_name: string;
  page: string;
  title: string;
  url: string;
}

declare module '@/widget/script/server-types' {
  interface DashcamCloud {
    /** Tolls in batches, newest first. */
    'Device/etcDeductionRecord'(sent: { eye_device_id: string; offset: number; limit: number }): {
      rows?: EtcDeductionRecord[];
    };
    /** Ids separated by commas. */
    'DELETE Device/etcDeductionRecord'(sent: { eye_device_id: string; request_id: string }): object;
  }
  interface UserService {
    'App/etcBanner'(): RawReply<EtcBanner[]>;
    /**
     * `etc`: screenshot of the activated ETC account; `xsz1`, `xsz2`: vehicle licence. `etc_btn` YES: a screenshot is
     * still needed.
     */
    'Custom/sel_img'(sent: { user_guid: string }): { etc: string; xsz1: string; xsz2: string; etc_btn: YesNo };
    'Custom/upl_img'(sent: { user_guid: string; type: 'ETC'; etc: string }): object;
  }
}
