/**
 * Describes the data for the invitation activity: the reward catalogue, the user's records and the
 * address for delivery. The calls are merged into the shared UserService interface, and each
 * combines the user's GUID with its own parameters. An exchange normally goes from the catalogue
 * through the check of the balance, which supplies an address, to the claim, after which the
 * record can be followed and confirmed.
 */
export interface ShippingAddress {
  name: string;
  tel: string;
  /** The province. */ provide: string;
  city: string;
  county: string;
  address: string;
}
export interface Reward {
  reward_id: string;
  reward_name: string;
  spec?: string;
  image_path: string;
  needs: number;
  /** 0: sold out. */ is_up: number;
}
export interface RewardLogRow {
  log_id: string;
  image_path: string;
  reward_name: string;
  spec?: string;
  needs: number;
  format_time: string;
  format_status: string;
  /** 0: not sent yet, 1: on its way, 2: arrived. */
  status: number;
  express: string;
  express_no: string;
}
/**
 * Sorting and filters are sent with each page, because the server applies them. Pages fetched
 * under different settings don't fit together, so a change has to start again at page 1.
 */
export interface RewardQuery {
  page: number;
  member_sort: 'ASC' | 'DESC';
  member_section: string;
  reward_name: string;
}

interface UserParams {
  user_guid: string;
}
declare module '@/widget/script/server-types' {
  interface UserService {
    'activity/newMemberActivity'(sent: UserParams): {
      data: {
        active_time: string;
        member_count: number;
        reward: { reward: number; base: number; time: number };
        share_icon: string;
      };
    };
    'activity/activityRewards'(sent: UserParams & RewardQuery): {
      data: {
        /** Period in which rewards can be exchanged. `is_open`: 0 before it, 2 after it. */
        open_status: { is_open: number; start_time: string; end_time: string };
        /**
         * Members that can still be spent. An exchange lowers the number, so it has to be loaded
         * again afterwards.
         */
        usable_member: number;
        rewards: Reward[];
        /**
         * Choices for the filter. Keep those already loaded when a later page brings an empty
         * list.
         */
        condition_arr: { key: string; value: string }[];
      };
    };
    'activity/reward_log'(sent: UserParams & { page: number }): { data: { logs: RewardLogRow[] } };
    /** Fails if the user has invited too few members. Returns an address. */
    'activity/checkIsEnough'(sent: UserParams & { reward_id: string }): { address_info?: ShippingAddress };
    'activity/getLogAddress'(sent: UserParams & { log_id: string }): { address_info?: ShippingAddress };
    /** Claims a reward. */
    'activity/getReward'(sent: UserParams & ShippingAddress & { reward_id: string }): object;
    'activity/changeAddress'(sent: UserParams & ShippingAddress & { log_id: string }): object;
    'activity/confirmReward'(sent: UserParams & { log_id: string }): object;
  }
}
