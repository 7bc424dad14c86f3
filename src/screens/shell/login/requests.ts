import type { Session } from '@/widget/requests';
interface DeviceFields {
  deviceId: string;
  systemType: string;
  j_push_id: string;
}
interface PositionFields {
  lng: number | string;
  lat: number | string;
}
interface LoginFields extends DeviceFields, Partial<PositionFields> {
  tel: string;
  shareCode?: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** YES: a new user who must name an inviter. `sharecode`: a suggestion. */
    'My/is_sharecode'(sent: { tel: string }): { is_sharecode: YesNo; sharecode?: string; guid?: string };
    /** Logs in with the SMS code, or with `openid`: the WeChat account that belongs to this phone number. */
    'My/sms_login'(sent: LoginFields & { code: string; openid?: string }): Session;
    /** 202: the user has no password yet. */
    'My/psw_login'(sent: LoginFields & { psw: string }): Session;
    /** Refused while the WeChat account has no phone number. */
    'My/wx_logined'(sent: {
      openid: string;
      j_push_id: string;
    }): Session & { is_sharecode: YesNo; leader_share_code?: string };
    'My/wx_login'(sent: LoginFields & { code: string; openid: string }): Session;
    /** Possible inviters in this city. */
    'My/tjList'(sent: { city_code: string }): RawReply<{ header: string; name: string; share_code: string }[]>;
  }
}

/** Parameter of the page for the inviter's code, which completes the login. */
export interface ShareCodeLoginData {
  type: 'code' | 'password' | 'weixin';
  tel: string;
  /**
   * With the type `password`, the password as it is sent. Otherwise the SMS code, or '' if WeChat has identified the
   * user.
   */
  code: string;
  leaderShareCode: string;
  openId: string;
  j_push_id: string;
}
