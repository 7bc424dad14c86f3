/** Server paths to reload when reviews change. */
export const reviewPaths = ['My/getCouponList', 'Yuwash/sel_comment', 'Yuwash/comment_list'] as const;

export const MOODS = ['good', 'normal', 'bad'] as const;
/** Ready-made phrases for a wash, three for each mood. */
type WashCommentTags = Record<(typeof MOODS)[number], string[]>;
export interface WashReview {
  coupon_name: string;
  user_name: string;
  comment_str: string;
  time: string;
  header: string;
  score: number | string;
  comment_id: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Yuwash/comments'(): { list: WashCommentTags };
    /** `guid` is the coupon's. */
    'Yuwash/add_comment'(sent: { str: string; score: number; guid: string }): object;
    'Yuwash/sel_comment'(sent: { guid: string }): WashReview;
    'Yuwash/del_comment'(sent: { id: string }): object;
  }
}
