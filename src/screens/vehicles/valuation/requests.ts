import type { Bare } from '@/widget/script/url';

/** The valuation provider's envelope, in which 0 is success. */
type Valued<Body> = Bare<{ errorCode: number; body?: Body; errorMessage?: string }>;

export interface ValuedRegion { cityId: string; cityName: string; name?: string }
export interface ValuedColour { color: string; colorCode: string | number }
export interface Make { groupName: string; makeName: string; makeId: string; imgUrl: string }
export interface Model { groupName: string; value: string; text: string }
export type Condition = 'a' | 'b' | 'c';
type Prices = Record<Condition, { mid: string }>;
export interface ValuationReport { ncmsrp: string; b2CPrices: Prices; c2BPrices: Prices }

export interface ValuationRequest {
  trimid: string; mileage: string; date: string; cityid: string; colorid: string | number; cityName: string; carname: string; colorname: string;
  /** Make and series. */
  bancar: string;
}

declare module '@/widget/script/url' {
  interface UserService {
    'Jzgu/getJzguInfo'(): { img: string; url: string };
    'Jzgu/getColorCode'(): Valued<ValuedColour[]>;
    'Jzgu/getProvinceList'(): Valued<ValuedRegion[]>;
    'Jzgu/getProvCityList'(sent: { provinceid: string }): Valued<ValuedRegion[]>;
    'Jzgu/getCarBrand'(): Valued<Make[]>;
    'Jzgu/getSubModel'(sent: { makeid: string }): Valued<Model[]>;
    'Jzgu/getStyle'(sent: { modelid: string }): Valued<Model[]>;
    'Jzgu/estimate'(sent: Omit<ValuationRequest, 'bancar'> & { userGuid: string }): Valued<ValuationReport>;
  }
}
