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

declare module './script/url' {
  interface DashcamCloud {
    'common/init'(): {
      mqtt_config: { domain_name: string; tcp_port: number };
      device_config: { report_location_duration: number };
      limit_speed: number;
    };
    'user/mqttClient'(): { client_id: string; password: string };
  }

  interface UserService {
    /** Whether the user belongs to a merchant, and to which. */
    'Custom/leader_is_bus'(sent: { user_guid: string }): { leader_is_bus: 'YES' | 'NO'; bus_logo?: { guid: string; logo: string; storename: string } };
    'App/index'(sent: { userGuid: string; systemType: string; version: string; deviceid: string; lat?: number | string; lng?: number | string }): HomeIndexReply;
    'App/city'(): { count: number; wCity: { word: string }[]; citys: Record<string, Cities> };
    'App/index_search'(sent: { lat: number | string; lng: number | string; str: string }): Bare<MerchantListItem[]>;
    /** Sends a code by SMS. The reply tells it too, so that the page can check it before it asks for more. */
    'My/sendMsg'(sent: { tel: string }): { code: string };
    /** Whether the user has a pay password, and whether this is its digest. */
    'My/issetpwd'(sent: { user_guid: string }): object;
    'My/checkpaypwd'(sent: { user_guid: string; pwd: string }): object;
    'Pay/getSign'(sent: { appid: string; mch_id: string; prepay_id: string; nonce_str: string }): { time: number; sign: string };
    /** Pays an order from the wallet. */
    'Money/orderZovaPay'(sent: { orderNum: string; payMoney: number | string; userGuid: string; pwd: string }): object;
    /** The group of people who answer a chat. */
    'App/kfList'(sent: { type: 'VIP' | 'SCSHOP' }): { agentGroup: string };
  }
}
