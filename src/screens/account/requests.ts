import type { CollectionType, LaunchButton } from '@/widget/requests';
export interface UserProfile {
  tel: string;
  name: string;
  sex: string;
  header: string;
  user_type: string;
  last_login_time: string;
  reg_time: string;
  birthday: string;
  /** Set when a WeChat account is bound. */
  open_gid: string;
  card_auth: 'YES' | 'NO' | 'ERR' | 'WAIT';
  /** The name that was verified. */
  agent_name: string;
}

export interface IdentityRecord {
  auth_status: string;
  name: string;
  card: string;
  img1: string;
  img2: string;
}

interface AddressFields {
  userGuid: string;
  person: string;
  tel: string;
  provice?: string;
  city?: string;
  county?: string;
  street: string;
  is_default: 1 | 2;
}

/** A favourite: goods, a car-care shop, a local shop or a news article. */
export interface Favourite {
  pro_guid?: string;
  pro_name?: string;
  pro_img_path?: string;
  guid?: string;
  storename?: string;
  logo?: string;
  sell_price: string;
  /** A favourite news article, as JSON text. Listed with the shops (type 2). */
  collec_comment?: string;
}

interface UserParams {
  userGuid: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'My/myIndex'(sent: UserParams): {
      user: { name: string; header: string; img1: string; img2: string; user_type: number };
      money: { mJin: string; new_point: string; new_redPaper: string; coupon: string; growth: string; bamboo: string };
      shop: { wait_fahuo: number; wait_receive: number; count: number };
      btn: LaunchButton[];
    };
    'My/msgNum'(sent: UserParams): { noread_xitong: number; noread_tujian: number };
    /** `type` 1: system messages, 2: recommendations. Listing marks them as read. */
    'My/msgList'(sent: UserParams & { type: '1' | '2' }): { list: { msg: string; time: string }[] };
    'My/collectionListInfo'(sent: UserParams & { type: CollectionType }): { data: Favourite[] };
    'My/feedBack'(sent: UserParams & { content: string; feedImg: string }): object;

    'My/userInfo'(sent: UserParams): UserProfile;
    'My/updateHeader'(sent: UserParams & { header: string }): object;
    'My/updateName'(sent: UserParams & { name: string }): object;
    'My/updateSex'(sent: UserParams & { sex: string }): object;
    'My/bindWx'(sent: UserParams & { openid: string }): object;
    /** SMS codes of the new number and, if any, the old one. */
    'My/telUpdate'(sent: UserParams & { tel: string; code: string; oldCode?: string }): object;
    'My/userCardQuery'(sent: UserParams): IdentityRecord;
    'My/userCardSave'(sent: UserParams & { name: string; card: string; img1: string; img2: string }): object;

    'My/addrAdd'(sent: AddressFields): object;
    'My/addrEdit'(sent: AddressFields & { id: string }): object;
    'My/addrDel'(sent: UserParams & { id: string }): object;
    'My/setDefaultAddr'(sent: UserParams & { id: string }): object;

    'My/login_out'(sent: { user_guid: string }): object;
    'User/logOffUser'(sent: { user_guid: string }): object;
    'My/psUpdateb'(sent: UserParams & { ps: string; tel: string; code: string }): object;
    'My/psSet'(sent: UserParams & { ps: string; rePs: string }): object;
    'My/setpaypwd'(sent: { user_guid: string; pwd: string; code: string; pwdstr: string }): object;
  }
}
