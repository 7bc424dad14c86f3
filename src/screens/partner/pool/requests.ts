/**
 * For each task: `_num_total` goal, `_num` reached, `_baifen` width of the bar, such as 40%, `_desc` explanations as
 * JSON.
 */
type TaskFields = {
  [Field in `${string}_num_total` | `${string}_num` | `${string}_baifen` | `${string}_desc`]?: string | number;
};

/** A city's bonus pool of this month, in yuan. */
export type BonusPoolCity = TaskFields & {
  city: string;
  total_money: string;
  /** People who have earned shares of the pool, and the total number of shares. */
  person_num: number;
  fen_num: number;
  /** Expected yuan per share. */
  fen_money: string;
  /** The user's shares, and the expected amount. */
  my_fen_num: number;
  yuqi_money: string;
  /** Keys of this city's tasks. */
  key: string[];
};
interface PoolTask {
  key: string;
  name: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Bonus/bonusNum'(sent: { userGuid: string }): { ret: BonusPoolCity[]; total_key: PoolTask[] };
  }
}
