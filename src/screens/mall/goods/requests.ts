import type { ShareInfo } from '@/widget/script/share';
import type { YesNo } from '@/widget/script/url';

export interface GoodsInfo extends Omit<ShareInfo, 'content'> {
  pro_guid: string;
  pro_num: string;
  pro_name: string;
  /** Pictures of the carousel, and of the description. */
  thumb_url: string[];
  content: string[];
  min_price: string;
  max_price: string;
  /** Price in points, or points earned. */
  point: string;
  is_point: YesNo;
  sell_price: string;
  productprice: string;
  vip_dec: string;
  post_price: string;
  /** The postage in words. */
  post_price_type_str: string;
  /** The import tax to be expected, the origin and its flag. */
  jin_price: string;
  jin_city: string;
  jin_city_img: string;
  pro_sellnum: string;
  /** 1: returnable within 7 days, 2: only if unopened, 3: never. */
  is_ret: number;
  comment_num: number;
  pro_share_img: string;
  share_img: string;
  is_kai: YesNo;
  user_type: number;
  /** What members earn when a friend buys. */
  fen_pv: string;
  pro_small_img: string;
  sell_point: string;
  pro_img_path: string;
}

export interface Review {
  user_header: string;
  user_name: string;
  sorce: number;
  create_time: string;
  content: string;
}

export interface GoodsDetail {
  shop_tips: string;
  vip_auth: string;
  comment_info: Review[];
  service_info: string;
  is_collection: YesNo;
  pro_info: GoodsInfo;
}

/** Options of one kind, such as the colours. */
export interface OptionGroup {
  attr_name: string;
  spec_info: { spec_name: string; attr_str: string }[];
}

export interface GoodsVersion {
  pro_spec_guid: string;
  specs_name: string;
  specs_path: string;
  /** The price for everybody, and for members. */
  specs_price: string;
  vip_price: string;
  vip_dec: string;
  /** Above 0 for members. */
  user_type: number;
  is_point: YesNo;
  point: string;
  /** The most that can be bought; -1 means any number. Without it, the quantity can't be raised. */
  max_num?: number;
}

/** The shop that will install the goods; `id` and `name` are empty if there is none. */
export interface ServiceShop {
  id: string;
  name: string;
  /** The user has confirmed a region without shops, where the goods can't be bought. */
  isOutOfReach?: boolean;
}

/** A shop to choose from. */
export interface ServiceShopRow {
  id: string;
  storename: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Shop/proDetail'(sent: { userGuid: string; proGuid: string; acid: string }): GoodsDetail;
    'Shop/getCommentInfo'(sent: { pro_guid: string; page: number }): { comment_info: Review[] };
    'shop/getAttrInfo'(sent: { proGuid: string }): { data: { attr_info: OptionGroup[] } };
    /** The version that `attrStr` selects: one option of each group, with commas. */
    'shop/getSpecInfo'(sent: {
      attrStr: string;
      proGuid: string;
      userGuid: string;
      cityCode: string;
      num: number;
      acid: string;
    }): {
      buy_info: { is_buy: YesNo; buy_msg: string };
      data: GoodsVersion;
    };
    /** Type 1 puts goods into the cart; 2 makes a row for buying at once, which the cart doesn't show. */
    'Shop/addShop'(sent: {
      userGuid: string;
      proGuid: string;
      proNum: string;
      num: number;
      proName: string;
      specsGuid: string;
      specsName: string;
      picPath: string;
      sourceid: string;
      type: 1 | 2;
      business_id: string;
    }): { data: { shopid: string } };
    'Shop/createPointOrder'(sent: {
      userGuid: string;
      payPrice: string;
      pro_guid: string;
      specs_guid: string;
      num: number;
      person: string;
      tel: string;
      state: string;
      city: string;
      district: string;
      addr: string;
      zip: string;
    }): { data: { bam: string; order_num: string; order_time: string; goods_name: string; pay_money: string } };
    /** Shops of a district that install goods. */
    'Shop/chooseBusiness'(sent: {
      provice: string;
      city: string;
      area: string;
      lat: number | string;
      lon: number | string;
    }): { list: ServiceShopRow[] };
  }
}
