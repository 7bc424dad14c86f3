import type { Session } from '@/widget/requests';

interface Phone { deviceId: string; systemType: string; j_push_id: string }
interface Place { lng: number | string; lat: number | string }
interface ByTel extends Phone, Partial<Place> { tel: string; shareCode?: string }

declare module '@/widget/script/url' {
  interface UserService {
    /** Whether this user has to name who invited them, with the code of somebody likely. */
    'My/is_sharecode'(sent: { tel: string }): { is_sharecode: 'YES' | 'NO'; sharecode?: string; guid?: string };
    /** With the code that was typed, or with the WeChat account that has just logged in and belongs to this number. */
    'My/sms_login'(sent: ByTel & { code: string; openid?: string }): Session;
    /** 202: the user has no password yet. */
    'My/psw_login'(sent: ByTel & { psw: string }): Session;
    /** Refused while the WeChat account has no phone number. */
    'My/wx_logined'(sent: { openid: string; j_push_id: string }): Session & { is_sharecode: 'YES' | 'NO'; leader_share_code?: string };
    'My/wx_login'(sent: ByTel & { code: string; openid: string }): Session;
    /** Whom a new user of this city can name. */
    'My/tjList'(sent: { city_code: string }): Bare<{ header: string; name: string; share_code: string }[]>;
  }
}

/** What the page for the inviter's code is opened with. It finishes the login that was begun. */
export interface ShareCodeLoginData {
  type: 'code' | 'password' | 'weixin';
  tel: string;
  /** As it is sent: the password for `password`, else the code from the SMS. */
  code: string;
  leaderShareCode: string;
  openId: string;
  j_push_id: string;
}
