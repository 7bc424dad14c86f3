import type { MerchantShop } from '@/widget/requests';
/** A merchant's banner. `img` is a complete URL. */
export type MerchantBanner = MerchantShop['banner'][number];
/** A dashcam banner. `banner` is a file name at PICTURE_HOST. */
export interface DashcamBanner extends Omit<MerchantBanner, 'img' | 'type'> {
  banner: string;
  banner_type: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** Whether the login is valid, the dashcam banners, and today's driving restrictions and weather. */
    'App/getIni'(sent: { cityName: string; version: string; systemType: string; userGuid: string; token?: string }): {
      token_change?: YesNo;
      /** Replaces the phone's token. */
      token?: string | null;
      vantrel?: { list: DashcamBanner[] };
      /** For `cityName`. */
      weather?: { status: number; templow?: string; temphigh?: string; msg?: string };
      vehicle_limit?: { status: number; number?: string; msg?: string };
    };
  }
}
