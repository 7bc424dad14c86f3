import type { PayOrderInfo } from '@/widget/script/pay';

/** The papers that the agency may ask for. */
export type DocumentType = 'JQX' | 'CCS' | 'XSZ' | 'CLDJZ' | 'SFZ' | 'SCSFZ';
export interface InspectionRequirement { requirementName: string; description: string; /** 1: must be there. */ confirmType: number; requirementType: DocumentType | 'OTHER' }
/** The names of the pictures in the folder "card"; two for what has two sides. */
export type InspectionDocumentSet = Partial<Record<DocumentType, { imgUrl: string; imgSecUrl?: string }>>;

export interface AgencyRegion { regionName: string; regionCode: string; regionlist?: { name: string }[] }
/** What is to be inspected, where, and how. */
export interface InspectionOrderRequest {
  car_num: string; carguid: string; registerDate: string; checkDate: string;
  /** 1: exempt for six years, 2: on-line test. */
  nj_type: number;
  /** 7 is the order of an on-line test. */
  transact_type: number;
  cityName: string; cityRegion: string; name?: string; code?: string;
}
export interface InspectionQuote {
  payAmount: string; orderAmount: string;
  /** 1: the region where the car is registered must be typed. */
  sign: number;
  requirementList: InspectionRequirement[]; type: string; priceExplain?: string; mailAddress?: PayOrderInfo['mailAddress'];
}
interface Ordered {
  userguid: string; carguid: string; coupon: string; carNumber: string; order_money: string; payment: string; pay_type: string; registerDate: string; checkDate: string;
  name: string; phone: string; address: string; transactType: number; uplode_info: InspectionDocumentSet; platformType: string; inspectionType: number; region: string;
  regionCode?: string; regionName?: string;
}

declare module '@/widget/script/url' {
  interface UserService {
    /** Until when inspections are valid. */
    'Cartrial/getCheckList'(sent: { registerDate: string }): Bare<{ code: number; data?: { checkDate: string; default?: number }[] }>;
    'Cartrial/checkInfo'(sent: { carNumber: string; registerDate: string; checkDate: string }): Bare<{
      code: number; data?: { canProcess: number; inspectionType: number; transactTypeList: { transactType: number }[]; processRegionList: AgencyRegion[]; state: number };
    }>;
    /** With status 201 the region is not served. */
    'Cartrial/AnnualReview'(sent: { carNumber: string; inspectionType: number; transactType: number; city: string; region: string; regionCode?: string }): Bare<{
      code: number; status?: number; msg?: string; data?: InspectionQuote;
    }>;
    'Cartrial/getOrderId'(sent: Ordered): PayOrderInfo;
    /** Settles an order that a coupon pays whole. */
    'Cartrial/mireloPay'(sent: { order_num: string }): object;
  }
}
