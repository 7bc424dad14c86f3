import type { MerchantShop } from '@/widget/requests';

/** A banner of a merchant, with a whole address for its picture. */
export type MerchantBanner = MerchantShop['banner'][number];
/** A banner of the dashcam. Its picture is a name on the picture host. */
export interface DashcamBanner extends Omit<MerchantBanner, 'img' | 'type'> { banner: string; banner_type: string }

declare module '@/widget/script/url' {
  interface UserService {
    /** Whether the login still holds, the banners of the dashcam, and what drivers want to know of today. */
    'App/getIni'(sent: { cityName: string; version: string; systemType: string; userGuid: string; token?: string }): {
      token_change?: 'YES' | 'NO';
      /** Takes the place of the one that the phone has. */
      token?: string | null;
      vantrel?: { list: DashcamBanner[] };
      /** For the city that was named. */
      weather?: { status: 200; templow: string; temphigh: string } | { status: 201; msg: string };
      vehicle_limit?: { status: 200; number: string } | { status: 201; msg: string };
    };
  }
}
