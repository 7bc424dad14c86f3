import type { ShareIconSet } from '@/widget/script/share';

/** A row of a goods list. */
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

export interface MallBanner { img: string; url: string; title: string; ac_share_img: string; ac_content: string }
export interface MallSubCategory { type_guid: string; type_name: string; type_img: string }
export interface MallCategory {
  parent_info: { type_guid: string; type_name: string; banner: MallBanner[] };
  child_info: MallSubCategory[];
}

export interface ActivityPicture { img_path: string; ac_url: string; ac_title: string; ac_share_img: string; ac_content: string }
/** 1 is a flash sale with goods of its own; 2, 3 and 4 are panels of four pictures, three, and one. */
export interface ActivityBlock { page_type: number; ac_id: string; ac_title?: string; acpro?: { list: GoodsListItem[] }; ac_list?: ActivityPicture[] }

/** Each option is the value to send and the label to show. */
export interface ScreenOptionGroup { name: string; list: [value: string, label: string][] }
export type ScreenColumn = 'B.supplier_id' | 'B.jin_city' | 'A.type_guid';

export type GoodsOrder = { order: 'all' | 'sellnum' | 'price'; orderType: 'asc' | 'desc' };
interface ListFields extends GoodsOrder { typeGuid: string; userGuid: string; page: number }
interface GoodsPage { pro_list: { list: GoodsListItem[] } }
interface SearchWords { list: { info: string }[] }

declare module '@/widget/script/url' {
  interface UserService {
    'Shop/typeInfo'(sent: { user_guid: string }): { type_info: MallCategory[] };
    'Shop/getScreenInfo'(sent: { typeGuid: string; userGuid: string }): { scinfo: Partial<Record<ScreenColumn, ScreenOptionGroup>> };
    'Shop/typeProInfo'(sent: ListFields & { active: 'YES'; city: string; b_guid: string }): GoodsPage & { share?: ShareIconSet; active?: ActivityBlock[] };
    /** The goods that meet all conditions of `para`, each a column, an arrow and a value. */
    'Shop/proScreen'(sent: ListFields & { para: string[] }): GoodsPage;
    'Shop/getSearchWord'(sent: { userGuid: string }): { hot_info: SearchWords; his_info: SearchWords };
    'Shop/searchByWord'(sent: { userGuid: string; keyWord: string; page: number }): { data: GoodsListItem[] };
    'Shop/historyDel'(sent: { userGuid: string }): object;
  }
}
