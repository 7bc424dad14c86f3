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

export interface IdentityRecord { auth_status: string; name: string; card: string; img1: string; img2: string }

interface AddressFields { userGuid: string; person: string; tel: string; provice?: string; city?: string; county?: string; street: string; is_default: 1 | 2 }

/** Goods, a car-care shop or a shop of daily life that the user marked. */
export interface Collection {
  pro_guid?: string; pro_name?: string; pro_img_path?: string;
  guid?: string; storename?: string; logo?: string;
  sell_price: string;
  /** An article of the news, kept whole as JSON text. They stand among the shops. */
  collec_comment?: string;
}

interface OfUser { userGuid: string }

declare module '@/widget/script/url' {
  interface UserService {
    'My/myIndex'(sent: OfUser): {
      user: { name: string; header: string; img1: string; img2: string; user_type: number };
      money: { mJin: string; new_point: string; new_redPaper: string; coupon: string; growth: string; bamboo: string };
      shop: { wait_fahuo: number; wait_receive: number; count: number };
      btn: LaunchButton[];
    };
    'My/msgNum'(sent: OfUser): { noread_xitong: number; noread_tujian: number };
    /** Type 1 are messages of the system, 2 recommendations. Listing them counts as reading. */
    'My/msgList'(sent: OfUser & { type: '1' | '2' }): { list: { msg: string; time: string }[] };
    'My/collectionListInfo'(sent: OfUser & { type: CollectionType }): { data: Collection[] };
    'My/feedBack'(sent: OfUser & { content: string; feedImg: string }): object;

    'My/userInfo'(sent: OfUser): UserProfile;
    'My/updateHeader'(sent: OfUser & { header: string }): object;
    'My/updateName'(sent: OfUser & { name: string }): object;
    'My/updateSex'(sent: OfUser & { sex: string }): object;
    'My/bindWx'(sent: OfUser & { openid: string }): object;
    /** The codes prove the new number and, if there was one, the old. */
    'My/telUpdate'(sent: OfUser & { tel: string; code: string; oldCode?: string }): object;
    'My/userCardQuery'(sent: OfUser): IdentityRecord;
    'My/userCardSave'(sent: OfUser & { name: string; card: string; img1: string; img2: string }): object;

    'My/addrAdd'(sent: AddressFields): object;
    'My/addrEdit'(sent: AddressFields & { id: string }): object;
    'My/addrDel'(sent: OfUser & { id: string }): object;
    'My/setDefaultAddr'(sent: OfUser & { id: string }): object;

    'My/mySet'(sent: OfUser): { is_bank: 'YES' | 'NO'; tel: string; is_pas: 'YES' | 'NO'; is_paypass: 'YES' | 'NO' };
    'My/checkUpdate'(sent: { version: string; system: string }): { isUpdate: 'YES' | 'NO'; url: string };
    'My/login_out'(sent: { user_guid: string }): object;
    'User/logOffUser'(sent: { user_guid: string }): object;
    'My/psUpdateb'(sent: OfUser & { ps: string; tel: string; code: string }): object;
    'My/psSet'(sent: OfUser & { ps: string; rePs: string }): object;
    'My/setpaypwd'(sent: { user_guid: string; pwd: string; code: string; pwdstr: string }): object;
  }
}
