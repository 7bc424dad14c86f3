import type { PayOrderInfo } from '@/widget/script/pay';

/** `transact_type` of an inspection for which the car is tested at a station (上线检). */
export const STATION_TEST = 7;

/** Documents that the agency may require. */
export type DocumentType = 'JQX' | 'CCS' | 'XSZ' | 'CLDJZ' | 'SFZ' | 'SCSFZ';
export interface InspectionRequirement {
  requirementName: string;
  description: string;
  /** 1: required. */ confirmType: number;
  requirementType: DocumentType | 'OTHER';
}
/** Photo names in the folder `card`; `imgSecUrl`: the second side. */
export type InspectionDocumentSet = Partial<Record<DocumentType, { imgUrl: string; imgSecUrl?: string }>>;

export interface AgencyRegion {
  regionName: string;
  regionCode: string;
  regionlist?: { name: string }[];
}
/** Data of the page `car-year-order`. */
export interface InspectionPageData {
  car_num: string;
  carguid: string;
  registerDate: string;
  checkDate: string;
  /** 1: no test (免检), 2: at a station (上线检), 0: not known. */
  nj_type: number;
  /** `STATION_TEST`, or another way that needs only documents. */
  transact_type: number;
  cityName: string;
  cityRegion: string;
  name?: string;
  code?: string;
}
export interface InspectionQuote {
  payAmount: string;
  orderAmount: string;
  /** 1: the region where the car is registered must be typed. */
  sign: number;
  requirementList: InspectionRequirement[];
  type: string;
  priceExplain?: string;
  mailAddress?: PayOrderInfo['mailAddress'];
}
interface InspectionOrderFields {
  userguid: string;
  carguid: string;
  coupon: string;
  carNumber: string;
  order_money: string;
  payment: string;
  pay_type: string;
  registerDate: string;
  checkDate: string;
  name: string;
  phone: string;
  address: string;
  transactType: number;
  uplode_info: InspectionDocumentSet;
  platformType: string;
  inspectionType: number;
  region: string;
  regionCode?: string;
  regionName?: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** Due dates of the inspections. */
    'Cartrial/getCheckList'(sent: {
      registerDate: string;
    }): RawReply<{ code: number; data?: { checkDate: string; default?: number }[] }>;
    'Cartrial/checkInfo'(sent: { carNumber: string; registerDate: string; checkDate: string }): RawReply<{
      code: number;
      data?: {
        canProcess: number;
        inspectionType: number;
        transactTypeList: { transactType: number }[];
        processRegionList: AgencyRegion[];
        state: number;
      };
    }>;
    /** With status 201 the region is not served. */
    'Cartrial/AnnualReview'(sent: {
      carNumber: string;
      inspectionType: number;
      transactType: number;
      city: string;
      region: string;
      regionCode?: string;
    }): RawReply<{
      code: number;
      status?: number;
      msg?: string;
      data?: InspectionQuote;
    }>;
    'Cartrial/getOrderId'(sent: InspectionOrderFields): PayOrderInfo;
    /** Completes an order that a coupon covers. */
    'Cartrial/mireloPay'(sent: { order_num: string }): object;
  }
}
