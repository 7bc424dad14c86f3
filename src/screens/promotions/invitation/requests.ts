export interface ShippingAddress { name: string; tel: string; /** The province. */ provide: string; city: string; county: string; address: string }
export interface Reward { reward_id: string; reward_name: string; spec?: string; image_path: string; needs: number; /** 0: nobody gets it any more. */ is_up: number }
export interface RewardLogRow {
  log_id: string; image_path: string; reward_name: string; spec?: string; needs: number; format_time: string; format_status: string;
  /** 0 waits to be sent, 1 is on its way, 2 has arrived. */
  status: number;
  express: string; express_no: string;
}
export interface RewardQuery { page: number; member_sort: 'ASC' | 'DESC'; member_section: string; reward_name: string }

interface OfUser { user_guid: string }
declare module '@/widget/script/url' {
  interface UserService {
    'activity/newMemberActivity'(sent: OfUser): { data: { active_time: string; member_count: number; reward: { reward: number; base: number; time: number }; share_icon: string } };
    'activity/activityRewards'(sent: OfUser & RewardQuery): {
      data: {
        /** 0: not open yet, 2: closed. */
        open_status: { is_open: number; start_time: string; end_time: string };
        usable_member: number; rewards: Reward[]; condition_arr: { key: string; value: string }[];
      };
    };
    'activity/reward_log'(sent: OfUser & { page: number }): { data: { logs: RewardLogRow[] } };
    /** Whether the user can afford a reward, and where the last one went. */
    'activity/checkIsEnough'(sent: OfUser & { reward_id: string }): { address_info?: ShippingAddress };
    'activity/getLogAddress'(sent: OfUser & { log_id: string }): { address_info?: ShippingAddress };
    /** Exchanges members for a reward. */
    'activity/getReward'(sent: OfUser & ShippingAddress & { reward_id: string }): object;
    'activity/changeAddress'(sent: OfUser & ShippingAddress & { log_id: string }): object;
    'activity/confirmReward'(sent: OfUser & { log_id: string }): object;
  }
}
