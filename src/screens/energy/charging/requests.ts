/** A page of the charging provider; `seq` identifies the user. */
export interface ProviderPageLink {
  url?: string | null;
  seq?: string;
}

/** Prices are yuan for a kilowatt-hour, or a text such as "--". */
type Price = number | string;
interface Piles {
  /** Fast piles: free, total. */
  directFreeCount: number;
  directCount: number;
  /** Slow piles. */
  alternateFreeCount: number;
  alternateCount: number;
  directFeeRemark: Price;
  originalDirectFeeRemark: Price;
  alternateFeeRemark: Price;
  originalAlternateFeeRemark: Price;
}
export interface ChargeStation extends Piles {
  stationId: string;
  stationName: string;
  openTime: string;
  address: string;
  /** Kilometres from the user. */
  distance: number;
}
export interface ChargeStationDetail extends Omit<ChargeStation, 'stationId'> {
  stationLng: number | string;
  stationLat: number | string;
  directServicePriceRemark: Price;
  originalDirectServicePriceRemark: Price;
  alternateServicePriceRemark: Price;
  originalAlternateServicePriceRemark: Price;
  directElecPriceRemark: Price;
  alternateElecPriceRemark: Price;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** `lonlat` is 104.06,30.57; `chargeType` 1 is fast, 2 slow. */
    'Cdianapi/queryStationSummaries'(sent: { lonlat: string; distance: number; chargeType: number; pageNo: number }): {
      data?: { stationInfos: ChargeStation[] };
    };
    'Cdianapi/queryStationDetail'(sent: { lonlat: string; stationId: string }): { data?: ChargeStationDetail };
    /** Page that shows and ends a charge still running. */
    'Cdianapi/getUnfinishedOrderUrl'(sent: { user_guid: string }): { data?: ProviderPageLink };
    'Cdianapi/getUserCenterUrl'(sent: { user_guid: string }): { data?: ProviderPageLink };
    /** Starts a charge at the pile with this code. */
    'Cdianapi/getStartChargeUrl'(sent: { user_guid: string; qrCode: string }): { data?: ProviderPageLink };
  }
}
