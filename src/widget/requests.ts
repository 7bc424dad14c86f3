import type { YesNo } from './script/url';

/** A button whose icon, text and target the server sends. */
export interface LaunchButton {
  id: number;
  fun_name: string;
  fun_img: string;
  btn_type: 'PAGE' | 'URL';
  win_name: string;
  /** Page that draws the window, usually `win`. */
  win_url: string;
  /** The page inside that window. */
  win_page: string;
  /** Without a scheme. */
  web_url: string;
  is_login: YesNo;
}

/** A repair shop, as maps, lists and details show it. */
export interface RepairShopRecord {
  id: string;
  guid: string;
  lon: string;
  lat: string;
  /** Owned by the company. */
  is_holder: YesNo;
  business: string;
  province: string;
  city: string;
  area: string;
  addr: string;
  phone: string;
  /** Opening hours on weekdays; `weektime` has those at the weekend. */
  worktime: string;
  weektime: string;
  /** Names of pictures, joined by commas; `project` has the services in the same form. */
  image: string;
  project: string;
  hearimg: string;
  /** Kilometres from the position in the request. */
  distance: string;
  /** The user's position, added by the app. */
  startlon?: number | string;
  startlat?: number | string;
}

/** The shop of the merchant that a user belongs to. */
export interface MerchantShop {
  guid: string;
  logo: string;
  storename: string;
  tel: string;
  lon: string;
  lat: string;
  /** Opening hours: on weekdays from `start_time` to `end_time`, at the weekend from `start_day` to `end_day`. */
  start_time: string;
  end_time: string;
  start_day: string;
  end_day: string;
  addr: string;
  /** Services, joined by commas; `image` has the names of photos in the same form. */
  project: string;
  image: string;
  banner: {
    img: string;
    type: string;
    title: string;
    url: string;
    winname: string;
    pagename: string;
    page: string;
    fun_name: string;
  }[];
}

/** Tracking data of a shipment, from the courier. */
export interface LogisticsInfo {
  /** 0: the shipment was found. */
  showapi_res_code: number;
  showapi_res_body?: {
    tel: string;
    dataSize: number;
    /** The newest first. */
    data: { context: string; time: string }[];
    /** Says why there are no steps. */
    msg: string;
  };
}

/** 1 goods, 2 car-care merchants, 3 local merchants (生活圈). */
export type CollectionType = 1 | 2 | 3;

/** A news article. Favourites store the whole record. */
export interface NewsArticle {
  id: string;
  title: string;
  source: string;
  /** Date and time, separated by a space. */
  pubDate: string;
  havePic: boolean;
  imageurls: { url: string }[];
  /** Paragraphs and pictures (by URL). */
  allList: (string | { url: string })[];
  link: string;
}

/** A merchant in lists of shops nearby. */
export interface MerchantListItem {
  guid: string;
  logo: string;
  store_name: string;
  score: number;
  area: string;
  pro_ject: { name: string }[];
  km: string;
}

export interface HomeIndexReply {
  city_name: string;
  banner: { list: { banner: string }[] };
  /** `win_page` is the page inside the window `bxIndex`, but the own page of the window `Srbindex`. */
  top_btn: Pick<LaunchButton, 'win_name' | 'win_page' | 'fun_img' | 'fun_name'>[];
  ser_btn: Pick<LaunchButton, 'fun_img' | 'fun_name'>[];
  project_list: MerchantListItem[];
  car_info: { car_guid: string; car_pro_sub: string; car_num: string; car_modelimg: string }[];
  weather: { img: string; temp: string };
  pro_info: { pro_guid: string; pro_img_path: string; point: string }[];
  /** Remaining time of the offer for new users; empty without one. */
  time_res: string;
}

export interface City {
  city_name: string;
  city_code: string;
}
/** The cities under one letter, numbered from 0. */
export interface Cities {
  count: number;
  [position: number]: City;
}

/** Reply to a login; `saveSession` stores it. */
export interface Session {
  guid: string;
  tel: string;
  name: string;
  header: string;
  share_code: string;
  token: string;
}

export interface AddressRecord {
  id: string;
  person: string;
  tel: string;
  /** The whole address as one text. */
  addr: string;
  cityCode: string;
  prov: string;
  city: string;
  county: string;
  street: string;
  is_default: number;
}

declare module './script/server-types' {
  interface UserService {
    'My/addrList'(sent: { userGuid: string }): { count: number; list: AddressRecord[] };
    /** Whether the user belongs to a merchant, and to which. */
    'Custom/leader_is_bus'(sent: { user_guid: string }): {
      leader_is_bus: YesNo;
      bus_logo?: Pick<MerchantShop, 'guid' | 'logo' | 'storename'> & Partial<MerchantShop>;
    };
    'App/index'(sent: {
      userGuid: string;
      systemType: string;
      version: string;
      deviceid: string;
      lat?: number | string;
      lng?: number | string;
    }): HomeIndexReply;
    'App/city'(): { count: number; wCity: { word: string }[]; citys: Record<string, Cities> };
    'App/index_search'(sent: { lat: number | string; lng: number | string; str: string }): RawReply<MerchantListItem[]>;
    /** Sends a code by SMS. The reply may contain it, so that the page can check it first. */
    'My/sendMsg'(sent: { tel: string }): { code?: string };
    /** Has `status` 200 if a pay password is set. `My/checkpaypwd` says whether `pwd` matches it. */
    'My/issetpwd'(sent: { user_guid: string }): object;
    'My/checkpaypwd'(sent: { user_guid: string; pwd: string }): object;
    'Pay/getSign'(sent: { appid: string; mch_id: string; prepay_id: string; nonce_str: string }): {
      time: number;
      sign: string;
    };
    /** Pays an order from the wallet. */
    'Money/orderZovaPay'(sent: { orderNum: string; payMoney: number | string; userGuid: string; pwd: string }): object;
    /** Unlocks a paid road rescue, to be activated for a car. */
    'Nsas/orderPay'(sent: { user_guid: string; order_num: string }): { data: { rights_guid: string } };
    /** Tells the provider that a fuel card's top-up is paid. If it refuses, the wallet is refunded. */
    'Juhe/recharge'(sent: { order_num: string }): RawReply<{ error_code: number; reason: string }>;
    /** Tells the provider that a violation's handling is paid. If it refuses, the wallet is refunded. */
    'Cxy/orderPay'(sent: {
      order_num: string;
      orderid: string;
      order_amount: number | string;
      user_guid: string;
    }): RawReply<{ code: number; errormsg: string }>;
    /** Tells the agency that an inspection is paid. If it refuses, the wallet is refunded. */
    'Cartrial/settle'(sent: { order_num: string }): RawReply<{ code: number; msg: string }>;
    /**
     * Whether the wallet covers an amount, in one of two spellings, its balance and the red packets' value in yuan.
     */
    'Money/walletMoney'(sent: { userGuid: string; money: number | string }): {
      ispay?: YesNo;
      isPay?: YesNo;
      mjin: string;
      bamboo: string;
    };
    /** A web page of the company, by name; its URL has no scheme. */
    'App/getWeb'(sent: { name: string }): { info: { url: string; title: string } };
    /** Tracks a shipment by courier and number. */
    'Order/getLogisticsInfo'(sent: { com: string; code: string }): RawReply<LogisticsInfo>;
    /** Adds a favourite or removes it; `msg` says which. */
    'Shop/addCollection'(sent: { userGuid: string; proGuid: string; type: CollectionType; acid?: string }): object;
    /** All shops, by province, city and district. */
    'REPAIR/wb_listall'(sent: { lng1: number | string; lat1: number | string }): {
      list?: { infoarry: Record<string, Record<string, Record<string, RepairShopRecord[]>>> };
    };
    'My/mySet'(sent: { userGuid: string }): { is_bank: YesNo; tel: string; is_pas: YesNo; is_paypass: YesNo };
    /** The user's invitations, to the app and to the mutual-aid plan (互助). */
    'My/getInviteList'(sent: { userGuid: string }): {
      banner: string;
      share_code: string;
      name: string;
      url: string;
      urlsrb: string;
      /** GRO: growth points earned by the invitation, BAM: red packets. */
      invite: { list: { name: string; ct_time: string; GRO: string; BAM: string }[] };
    };
    /** Reports a share; `guid` is its id. */
    'Agentapp/sharedData'(sent: {
      userGuid: string;
      shareInfoGuid: string;
      guid: string;
      shareTitle: string;
      shareType: 'timeline' | 'session';
    }): object;
    /** The customer service group for a chat. */
    'App/kfList'(sent: { type: 'VIP' | 'SCSHOP' }): { agentGroup: string };
  }
}
