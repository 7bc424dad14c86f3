import type { ShareIcons } from '@/widget/script/share';

export interface GoodsListItem {
  pro_guid: string;
  pro_img_path: string;
  pro_name: string;
  /** The label of a price for members; may be empty. */
  vip_dec: string;
  sell_price: string;
  /** The former price; below one yuan there was none. */
  productprice: string;
  /** YES: the price is in points. NO: buying brings points. */
  is_point: 'YES' | 'NO' | '';
  point: string;
  /** The price in a flash sale. */
  ac_money?: string;
}

export interface MallBanner {
  img: string;
  url: string;
  title: string;
  ac_share_img: string;
  ac_content: string;
}
export interface MallSubcategory {
  type_guid: string;
  type_name: string;
  type_img: string;
}
export interface MallCategory {
  parent_info: { type_guid: string; type_name: string; banner: MallBanner[] };
  child_info: MallSubcategory[];
}

export interface ActivityPicture {
  img_path: string;
  ac_url: string;
  ac_title: string;
  ac_share_img: string;
  ac_content: string;
}
/** `page_type` 1: flash sale with its goods in `acpro`; 2, 3, 4: panel of four, three, one picture. */
export interface ActivityBlock {
  page_type: number;
  ac_id: string;
  ac_title?: string;
  acpro?: { list: GoodsListItem[] };
  ac_list?: ActivityPicture[];
}

/** Each option is the value to send and the label to show. */
export interface FilterOptionGroup {
  name: string;
  list: [value: string, label: string][];
}
export type FilterColumn = 'B.supplier_id' | 'B.jin_city' | 'A.type_guid';

export type GoodsSorting = { order: 'all' | 'sellnum' | 'price'; orderType: 'asc' | 'desc' };
interface ListFields extends GoodsSorting {
  typeGuid: string;
  userGuid: string;
  page: number;
}
interface GoodsPage {
  pro_list: { list: GoodsListItem[] };
}
interface SearchWords {
  list: { info: string }[];
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Shop/typeInfo'(sent: { user_guid: string }): { type_info: MallCategory[] };
    'Shop/getScreenInfo'(sent: { typeGuid: string; userGuid: string }): {
      scinfo: Partial<Record<FilterColumn, FilterOptionGroup>>;
    };
    'Shop/typeProInfo'(
      sent: ListFields & { active: 'YES'; city: string; b_guid: string },
    ): GoodsPage & { share?: ShareIcons; active?: ActivityBlock[] };
    /** Goods that meet all conditions in `para`, each written as `column=>value`. */
    'Shop/proScreen'(sent: ListFields & { para: string[] }): GoodsPage;
    'Shop/getSearchWord'(sent: { userGuid: string }): { hot_info: SearchWords; his_info: SearchWords };
    'Shop/searchByWord'(sent: { userGuid: string; keyWord: string; page: number }): { data: GoodsListItem[] };
    'Shop/historyDel'(sent: { userGuid: string }): object;
  }
}
