/** File names. The last picture is the share button. */
export interface MonthPromotion {
  banner: string[];
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'App/getBanner'(): MonthPromotion;
  }
  interface WashService {
    /** A ready-made invitation, as a picture in base64. */
    'Service/img2'(sent: { share_code: string }): { url: string };
  }
}
