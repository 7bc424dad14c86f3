import type { YesNo } from '@/widget/script/url';

/** The partner, with the team's size and this month's orders. */
interface SocialTreeOwner {
  header: string;
  name: string;
  id: string;
  /** Everybody invited, directly or through others; then those in the matrix tree (矩阵). */
  user_total_person: number;
  user_social_person: number;
  /** Number of levels. */
  user_total_ceng: number;
  /** Orders of this month: the partner's own, and those of the matrix. */
  user_consume: number;
  user_social_consume: number;
}
export interface SocialTreeNode {
  guid: string;
  header: string;
  name: string;
  tel: string;
  /** Number of directly invited people. */
  zhitui: number;
  social_total_person: number;
  social_tree_person: number;
  social_total_ceng: number;
}

/** A purchase in the matrix. */
interface MatrixConsumeRow {
  type: string;
  /** The buyer's phone. */
  tel: string;
  tb_time: string;
  status: string;
  /** In yuan. */
  pay_money: string;
  /** The buyer's inviter. */
  tj_name: string;
}

export interface TeamTreeNode {
  guid: string;
  name: string;
  tel: string;
  /** Role code; in `Obdbindcount/…` the level's colour. */
  user_type: string | number;
  /** YES: the member is activated. */
  is_lock?: YesNo;
}
interface TeamTree {
  /** The partner's inviter. */
  shangji: TeamTreeNode;
  ziji: TeamTreeNode;
  /** The directly invited people. */
  xiaji: TeamTreeNode[];
}

/** A shareholder or a service provider of the team. */
export interface TeamHolderRow {
  name: string;
  tel: string;
  /** Kelvard devices that are in use, and those in stock. */
  obd_num: number;
  num: number;
  /** People invited to the mutual-aid plan. */
  repair_num: number;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Yangc/socialTree'(sent: { user_guid: string }): { user_info: SocialTreeOwner; social_data: SocialTreeNode[] };
    'Yangc/socialNextLevel'(sent: { user_guid: string }): { social_data: SocialTreeNode[] };
    'Yangc/social_consume_list'(sent: { user_guid: string }): { social_list: MatrixConsumeRow[] };
    'Partner/teamFirst'(sent: { userGuid: string }): TeamTree;
    'Partner/teamSecond'(sent: { userGuid: string }): { xiaji: TeamTreeNode[] };
    'Obdbindcount/teamFirst'(sent: { userGuid: string }): TeamTree;
    'Obdbindcount/teamSecond'(sent: { userGuid: string }): { xiaji: TeamTreeNode[] };
    /** Lists by group, beside `status` and `msg`. */
    'Partner/holder_info'(sent: { user_guid: string }): Record<string, TeamHolderRow[]>;
  }
}
