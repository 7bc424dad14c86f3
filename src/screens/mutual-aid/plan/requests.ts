import type { YesNo } from '@/widget/script/url';

/** Server paths to reload when vehicles or balances change. */
export const planPaths = [
  'REPAIR/my',
  'REPAIR/car_numlist',
  'REPAIR/cz_log',
  'Nrepair/index',
  'repair/is_low_one',
] as const;

/** A member's vehicle in the mutual-aid plan. */
export interface SrbVehicle {
  car_num: string;
  car_guid: string;
  /** Protected, under observation, or not protected. */
  status: 'ensure' | 'observe' | 'noensure';
  /** Days left of the observation, or days protected so far. */
  day: number;
  /** The vehicle's balance in the plan, in yuan. */
  money: number | string;
  is_tip: YesNo;
  /** A note on the balance. */
  tip: string;
  /** The first photos: none yet, under review, refused, or passed. */
  img_status: 'NO' | 'WAIT' | 'FAIL' | 'YES';
  /** Whether Alipay may top the balance up. */
  is_sign: YesNo;
  join_time: string;
}

/** A title and a text, both as HTML. */
interface Section {
  title: string;
  content: string;
}
interface Guide {
  content: string;
  img: string[];
}

/** An example case on the plan's home page. */
export interface ExampleCase {
  car_num: string;
  join_time: string;
  danger_time: string;
  danger_addr: string;
  user_positon: string;
  business_comname: string;
  business_image: string;
}

export interface PlanTexts {
  hzjs: Section;
  hzfw: Section & { img: string };
  hzys: Section;
  /** How to join, how to apply for aid, and what the shops do. */
  hzzy: { rhjrsrb: Guide; sqhz: Guide; mdfw: Guide };
  hzal: ExampleCase[];
}

/** A question, and its answer as HTML. */
export type Question = [question: string, answer: string];

declare module '@/widget/script/server-types' {
  interface UserService {
    'Nrepair/index'(sent: { user_guid: string }): {
      /** NO: the user has yet to join. */
      is_can_apply: YesNo;
      banner: string;
      join_num: number;
      remain_totalmoney: number | string;
      hz_num: number;
      yunying_day: number;
      wen_an: PlanTexts;
    };
    'Nrepair/problem'(): RawReply<Question[]>;
    /**
     * Notices as HTML: before joining, recharging and claiming, with and after the photos, and before the member pays.
     */
    'Nrepair/word'(): Record<'lkjr' | 'zxcz' | 'hzsq' | 'sczp' | 'sczp_alert' | 'zxzf', string>;
    'REPAIR/my'(sent: { user_guid: string }): {
      name: string;
      header: string;
      is_join: YesNo;
      join_day: number;
      car_list: SrbVehicle[];
    };
    /** Whether the balance of a vehicle is running out. */
    'repair/is_low_one'(sent: { user_guid: string }): { is_low_one: YesNo };
  }
}
