/**
 * Gives the type checker the replies of two partner requests by merging them into `UserService`;
 * nothing here runs.
 */
export interface EtcOrder {
  create_time: string;
  user_name: string;
  tel: string;
  money: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Partner/myPoint'(sent: { userGuid: string; page: number }): {
      total_point: string;
      list: { tip: string; time: string; point: number | string }[];
    };
    'Partner/myEtcOrder'(sent: { userGuid: string }): { list: EtcOrder[] };
  }
}
