/** What a month's task asks for, how many are reached, the bar's width such as 40%, and rows that explain it, as JSON. */
type OfTask = { [Field in `${string}_num_total` | `${string}_num` | `${string}_baifen` | `${string}_desc`]?: string | number };

/** A city's bonus pool of this month, in yuan. */
export type BonusPoolCity = OfTask & {
  city: string;
  total_money: string;
  /** People who have earned shares, and the shares that the pool is divided into. */
  person_num: number;
  fen_num: number;
  /** What a share will bring. */
  fen_money: string;
  /** The user's own shares, and what they will bring. */
  my_fen_num: number;
  yuqi_money: string;
  /** The tasks that count in this city. */
  key: string[];
};
export interface PoolTask { key: string; name: string }

declare module '@/widget/script/url' {
  interface UserService {
    'Bonus/bonusNum'(sent: { userGuid: string }): { ret: BonusPoolCity[]; total_key: PoolTask[] };
  }
}
