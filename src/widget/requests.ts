/** A button whose icon, text and target the server sends. */
export interface LaunchButton {
  id: number;
  fun_name: string;
  fun_img: string;
  btn_type: 'PAGE' | 'URL';
  win_name: string;
  /** The window's page, as a rule the generic one. */
  win_url: string;
  /** The page inside that window. */
  win_page: string;
  /** Without a scheme. */
  web_url: string;
  is_login: 'YES' | 'NO';
}

/** A shop for repairs and maintenance, as map, list and detail know it. */
export interface RepairShopRecord {
  id: string;
  guid: string;
  lon: string;
  lat: string;
  /** One of the company's own. */
  is_holder: 'YES' | 'NO';
  business: string;
  province: string;
  city: string;
  area: string;
  addr: string;
  phone: string;
  /** On weekdays, and at the weekend. */
  worktime: string;
  weektime: string;
  /** Names of pictures, and of services, joined by commas. */
  image: string;
  project: string;
  hearimg: string;
  /** Kilometres from the place that the request named. */
  distance: string;
  /** Where the user was, once a map has added it. */
  startlon?: number | string;
  startlat?: number | string;
}

/** What the merchants' users see of their own shop. */
export interface MerchantShop {
  guid: string;
  logo: string;
  storename: string;
  tel: string;
  lon: string;
  lat: string;
  /** Opening hours on weekdays, then at the weekend. */
  start_time: string;
  end_time: string;
  start_day: string;
  end_day: string;
  addr: string;
  /** Services, and names of photos, joined by commas. */
  project: string;
  image: string;
  banner: { img: string; type: string; title: string; url: string; winname: string; pagename: string; page: string; fun_name: string }[];
}

/** How far a shipment has come, in the words of the courier. */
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

/** 1 goods, 2 car-care merchants, 3 merchants of daily life. */
export type CollectionType = 1 | 2 | 3;

/** An article of the news. A user who collects it keeps it whole. */
export interface NewsArticle {
  id: string;
  title: string;
  source: string;
  /** Date and time with a blank between them. */
  pubDate: string;
  havePic: boolean;
  imageurls: { url: string }[];
  /** Paragraphs, and pictures by their address. */
  allList: (string | { url: string })[];
  link: string;
}

/** A merchant as the lists near the user show it. */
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
  /** Here `win_page` is the page of the window itself. */
  top_btn: Pick<LaunchButton, 'win_name' | 'win_page' | 'fun_img' | 'fun_name'>[];
  ser_btn: Pick<LaunchButton, 'fun_img' | 'fun_name'>[];
  project_list: MerchantListItem[];
  car_info: { car_guid: string; car_pro_sub: string; car_num: string; car_modelimg: string }[];
  weather: { img: string; temp: string };
  pro_info: { pro_guid: string; pro_img_path: string; point: string }[];
  /** How long the offer for new users lasts; empty when there is none. */
  time_res: string;
}

export interface City { city_name: string; city_code: string }
/** The cities under one letter, numbered from 0. */
export interface Cities { count: number; [position: number]: City }

/** What a login answers with; `saveSession` keeps it. */
export interface Session { guid: string; tel: string; name: string; header: string; share_code: string; token: string }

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

declare module './script/url' {
  interface UserService {
    'My/addrList'(sent: { userGuid: string }): { count: number; list: AddressRecord[] };
    /** Whether the user belongs to a merchant, and to which. */
    'Custom/leader_is_bus'(sent: { user_guid: string }): { leader_is_bus: 'YES' | 'NO'; bus_logo?: Pick<MerchantShop, 'guid' | 'logo' | 'storename'> & Partial<MerchantShop> };
    'App/index'(sent: { userGuid: string; systemType: string; version: string; deviceid: string; lat?: number | string; lng?: number | string }): HomeIndexReply;
    'App/city'(): { count: number; wCity: { word: string }[]; citys: Record<string, Cities> };
    'App/index_search'(sent: { lat: number | string; lng: number | string; str: string }): Bare<MerchantListItem[]>;
    /** Sends a code by SMS. The reply may tell it too, so that the page can check it before it asks for more. */
    'My/sendMsg'(sent: { tel: string }): { code?: string };
    /** Whether the user has a pay password, and whether this is its digest. */
    'My/issetpwd'(sent: { user_guid: string }): object;
    'My/checkpaypwd'(sent: { user_guid: string; pwd: string }): object;
    'Pay/getSign'(sent: { appid: string; mch_id: string; prepay_id: string; nonce_str: string }): { time: number; sign: string };
    /** Pays an order from the wallet. */
    'Money/orderZovaPay'(sent: { orderNum: string; payMoney: number | string; userGuid: string; pwd: string }): object;
    /** Opens a bought rescue right, which is then activated for a car. */
    'Nsas/orderPay'(sent: { user_guid: string; order_num: string }): { data: { rights_guid: string } };
    /** These tell a partner that an order is paid. Should the partner refuse, the money has gone back to the wallet. */
    'Juhe/recharge'(sent: { order_num: string }): Bare<{ error_code: number; reason: string }>;
    'Cxy/orderPay'(sent: { order_num: string; orderid: string; order_amount: number | string; user_guid: string }): Bare<{ code: number; errormsg: string }>;
    'Cartrial/settle'(sent: { order_num: string }): Bare<{ code: number; msg: string }>;
    /** Whether the wallet can pay an amount, what it holds and what the red packets hold, in yuan. Both spellings say the same. */
    'Money/walletMoney'(sent: { userGuid: string; money: number | string }): { ispay: 'YES' | 'NO'; isPay: 'YES' | 'NO'; mjin: string; bamboo: string };
    /** The company's web page of a name. The address comes without a scheme. */
    'App/getWeb'(sent: { name: string }): { info: { url: string; title: string } };
    /** Follows a shipment, by its courier and its number. */
    'Order/getLogisticsInfo'(sent: { com: string; code: string }): Bare<LogisticsInfo>;
    /** Collects something, or lets it go again; `msg` says which. */
    'Shop/addCollection'(sent: { userGuid: string; proGuid: string; type: CollectionType; acid?: string }): object;
    /** All shops, by province, city and district. */
    'REPAIR/wb_listall'(sent: { lng1: number | string; lat1: number | string }): { list?: { infoarry: Record<string, Record<string, Record<string, RepairShopRecord[]>>> } };
    /** What the user invites friends with: to the app, and to the mutual aid. */
    'My/getInviteList'(sent: { userGuid: string }): {
      banner: string; share_code: string; name: string; url: string; urlsrb: string;
      /** GRO is the growth that an invitation earned, BAM the red packet. */
      invite: { list: { name: string; ct_time: string; GRO: string; BAM: string }[] };
    };
    /** Something was shared; `guid` is the share's own id. */
    'Agentapp/sharedData'(sent: { userGuid: string; shareInfoGuid: string; guid: string; shareTitle: string; shareType: 'timeline' | 'session' }): object;
    /** The group of people who answer a chat. */
    'App/kfList'(sent: { type: 'VIP' | 'SCSHOP' }): { agentGroup: string };
  }
}
