import type { CouponRecord } from '@/screens/account/coupons/requests';
import type { LaunchButton, MerchantListItem } from '@/widget/requests';
import type { WxPayOrderInfo } from '@/widget/script/pay';
import type { YesNo } from '@/widget/script/url';

/** A merchant in a list, maybe with a short review. */
export interface LifeMerchant extends MerchantListItem {
  conmment?: string | null;
}

/** A merchant on the map. */
export interface NearbyMerchant {
  guid: string;
  lon: string;
  lat: string;
  store_name: string;
}

export interface MerchantReview {
  /** The review itself, not a list. */
  list: { header: string; name: string; score: number; time: string; content: string };
  image: string[];
}
export interface MerchantDetail {
  /** The merchant: a list of one. */
  project_list: {
    store_name: string;
    start_time: string;
    end_time: string;
    image: string[];
    is_collection: YesNo;
    km: string;
    addr: string;
    score: number;
    lat: string;
    lon: string;
    tel: string;
    comment: MerchantReview[];
  }[];
  /** The kinds of packages that it sells; `ject_id` is the kind's id, `busniess_id` the merchant's. */
  business_list: { project_info: { name: string; ject_id: string; busniess_id: string }[] };
}
export interface PackageRow {
  id: string;
  image: string;
  name: string;
  sale_num: number;
  price: string;
  point: string;
}
/** `str1` describes the package, the others are its terms. */
export interface ServicePackage extends Omit<PackageRow, 'id'> {
  str1: string;
  str2: string;
  str3: string;
  str4: string;
  img_info: string;
}
export interface PurchaseSummary {
  store_name: string;
  addr: string;
  image: string;
  ject_name: string;
  price: string;
  point: string;
  /** Balance of the wallet. */
  mjin: string;
}

interface VoucherRequest {
  user_guid: string;
  payment_type: string;
  pay_price: string;
  /** Id of the package. */
  ject_id: string;
  coupon_guid?: string;
}
interface OrderedVoucher {
  /** The order. */
  shop_data: { order_info?: string | WxPayOrderInfo; order_num: string };
}
export interface VoucherOrder {
  order_data: {
    /** The code that the merchant scans. */
    quan_code: string | number;
    order_num: string;
    order_time: string;
    pay_type: string;
    order_money: string;
    free_money: string;
    pay_money: string;
  };
  shop_data: {
    storename: string;
    /** Picture of the package. */
    image: string;
    project_name: string;
    price: string;
    lon: string;
    lat: string;
    tel: string;
  };
}
type MerchantQuery = { lat: number | string; lng: number | string; guid: string; user_guid: string };

declare module '@/widget/script/server-types' {
  interface UserService {
    'Yangc/lifeCircle'(sent: {
      userGuid: string;
      systemType: string;
      version: string;
      lat: number | string;
      lng: number | string;
      deviceid: string;
      page_btn: 1;
      page_shop: number;
      shop_sort?: 'ASC';
    }): {
      city_name: string;
      weather: { img: string; temp: string };
      rebtn: Pick<LaunchButton, 'fun_name' | 'fun_img'>[];
      business_list: { list: LifeMerchant[] };
    };
    'Yangc/lifeCircle_search'(sent: {
      lat: number | string;
      lng: number | string;
      str: string;
    }): RawReply<LifeMerchant[]>;
    'Yangc/getAllBusinessList'(sent: { lat: number; lng: number }): {
      list?: NearbyMerchant[];
    };
    'Yangc/lifeBusinessDetail'(sent: MerchantQuery): MerchantDetail;
    'Yangc/businessDetail'(sent: MerchantQuery): MerchantDetail;
    'Yangc/getJectList'(sent: { busniess_id: string; ject_id: string }): { ject_list: PackageRow[] };
    /** In this reply and the next two, `ject_list` is one package, not a list. */
    'Yangc/projectInfo'(sent: { id: string }): { ject_list: ServicePackage };
    'Yangc/lifeCheckOrder'(sent: { user_guid: string; ject_id: string }): { ject_list: PurchaseSummary };
    'Yangc/checkOrder'(sent: { user_guid: string; ject_id: string }): { ject_list: PurchaseSummary };
    'Yangc/getCouponList'(sent: { user_guid: string }): { coupon: { count: number; list: CouponRecord[] } };
    'Yangc/c_lifeProject_order'(sent: VoucherRequest): OrderedVoucher;
    'Yangc/c_busproject_order'(sent: VoucherRequest): OrderedVoucher;
    'Yangc/lifeProjectOrderInfo'(sent: { order_num: string }): VoucherOrder;
    'Yangc/projectOrderInfo'(sent: { order_num: string }): VoucherOrder;
  }
}
