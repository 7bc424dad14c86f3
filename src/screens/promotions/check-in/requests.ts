export interface CheckInDay {
  /** 1 is Monday. */ week: number;
  is_sign: number;
  money?: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** The days of this week, Monday first. */
    'Yangc/getSignList'(sent: { user_guid: string }): {
      info: { new_redPaper: string; new_point: string };
      list: CheckInDay[];
    };
    /** Checks in for the day in `time`. */
    'Yangc/pointSign'(sent: { user_guid: string; time: string }): object;
    'Yangc/pointSignList'(sent: { user_guid: string; page: number }): {
      list: { tip: string; sign_time: string; money: string }[];
    };
  }
}
