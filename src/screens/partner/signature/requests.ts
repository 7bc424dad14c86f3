/** Who asks for a signature: an insurance order, the contract for a city share, or the promotion to partner. */
export type SignatureParam =
  | { type: 'BXSIGN' | 'BDXT'; winName: string; frameName: string }
  | { type: 'JSHHR'; cityName: string; cityCode: string };

declare module '@/widget/script/url' {
  interface UserService {
    /** Keeps who wants to become a partner, and for which city. `img` is the picture's name in the folder "sign". */
    'Partner/upSign'(sent: { userGuid: string; img: string; cityName: string; cityCode: string }): {};
  }
}
