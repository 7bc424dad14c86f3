/** BXSIGN: for an insurance order, BDXT: for a city contract, JSHHR: for the promotion to partner. */
export type SignatureParam =
  | { type: 'BXSIGN' | 'BDXT'; winName: string; frameName: string }
  | { type: 'JSHHR'; cityName: string; cityCode: string };

declare module '@/widget/script/server-types' {
  interface UserService {
    /** Registers a future partner and the city. `img`: file name in the folder "sign". */
    'Partner/upSign'(sent: { userGuid: string; img: string; cityName: string; cityCode: string }): {};
  }
}
