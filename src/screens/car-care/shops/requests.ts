import type { YesNo } from '@/widget/script/url';

/** A shop that takes the coupon for a free wash. */
export interface FreeWashShopRow {
  guid: string;
  storename: string;
  addr: string;
  logo: string;
  /** Opening hours on weekdays, then at the weekend. */
  start_time: string;
  end_time: string;
  start_day: string;
  end_day: string;
  /** For example 1.2km */
  distance: string;
  project: string;
  phone: string;
  image: string;
  lon: string;
  lat: string;
}
interface ShopComment {
  header: string;
  name: string;
  score: number;
  c_time_str: string;
  str: string;
}
interface ShopCommentPage {
  total_count: number;
  average: number | string;
  is_free_wash: YesNo;
  list: ShopComment[];
}

interface RecruitmentForm {
  userGuid: string;
  shopName: string;
  /** City name */ cityCode: string;
  addr: string;
  personName: string;
  tel: string;
  /** The ids of the services as JSON. */ projectName: string;
  other: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Weibao/projectBack'(sent: { userGuid: string }): RawReply<{ id: number; pro_name: string }[]>;
    'Weibao/projectAdd'(sent: RecruitmentForm): object;
    'Yuwash/bus_list'(sent: { lng1: number; lat1: number }): { list: FreeWashShopRow[] };
    'Yuwash/comment_list'(sent: { guid: string; page: number; see_type: 'NO' }): ShopCommentPage;
  }
}
