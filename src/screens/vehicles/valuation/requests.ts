import type { RawReply } from '@/widget/script/url';

/** The valuation provider's reply; `errorCode` 0: success. */
type ValuationReply<Body> = RawReply<{ errorCode: number; body?: Body; errorMessage?: string }>;

export interface ValuationRegion {
  cityId: string;
  cityName: string;
  name?: string;
}
export interface ValuationColour {
  color: string;
  colorCode: string | number;
}
export interface Make {
  groupName: string;
  makeName: string;
  makeId: string;
  imgUrl: string;
}
export interface Model {
  groupName: string;
  value: string;
  text: string;
}
export type Condition = 'a' | 'b' | 'c';
type Prices = Record<Condition, { mid: string }>;
export interface ValuationReport {
  ncmsrp: string;
  b2CPrices: Prices;
  c2BPrices: Prices;
}

export interface ValuationRequest {
  trimid: string;
  mileage: string;
  date: string;
  cityid: string;
  colorid: string | number;
  cityName: string;
  carname: string;
  colorname: string;
  /** Make and series. */
  bancar: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Jzgu/getJzguInfo'(): { img: string; url: string };
    'Jzgu/getColorCode'(): ValuationReply<ValuationColour[]>;
    'Jzgu/getProvinceList'(): ValuationReply<ValuationRegion[]>;
    'Jzgu/getProvCityList'(sent: { provinceid: string }): ValuationReply<ValuationRegion[]>;
    'Jzgu/getCarBrand'(): ValuationReply<Make[]>;
    'Jzgu/getSubModel'(sent: { makeid: string }): ValuationReply<Model[]>;
    'Jzgu/getStyle'(sent: { modelid: string }): ValuationReply<Model[]>;
    'Jzgu/estimate'(sent: Omit<ValuationRequest, 'bancar'> & { userGuid: string }): ValuationReply<ValuationReport>;
  }
}
