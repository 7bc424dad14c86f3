/** The partner, how many people there are, and how many orders this month. */
export interface SocialTreeOwner {
  header: string;
  name: string;
  id: string;
  /** Everybody whom the partner has brought, also through others, and those of them who belong to the matrix. */
  user_total_person: number;
  user_social_person: number;
  /** How many levels there are. */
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
  /** How many people this one has invited in person. */
  zhitui: number;
  social_total_person: number;
  social_tree_person: number;
  social_total_ceng: number;
}

/** A purchase in the matrix. */
export interface MatrixConsumeRow {
  type: string;
  /** The buyer's number. */
  tel: string;
  tb_time: string;
  status: string;
  /** In yuan. */
  pay_money: string;
  /** Who has brought the buyer. */
  tj_name: string;
}

export interface TeamTreeNode {
  guid: string;
  name: string;
  tel: string;
  /** The person's role, or the colour of the sales level. */
  user_type: string | number;
  /** Whether a member is activated. */
  is_lock?: 'YES' | 'NO';
}
interface TeamTree {
  /** Who has brought the partner. */
  shangji: TeamTreeNode;
  ziji: TeamTreeNode;
  /** Whom the partner has invited in person. */
  xiaji: TeamTreeNode[];
}

/** A shareholder or a service provider of the team. */
export interface TeamHolderRow {
  name: string;
  tel: string;
  /** Kelvard devices that are in use, and those in stock. */
  obd_num: number;
  num: number;
  /** People brought into the mutual-aid plan. */
  repair_num: number;
}

declare module '@/widget/script/url' {
  interface UserService {
    'Yangc/socialTree'(sent: { user_guid: string }): { user_info: SocialTreeOwner; social_data: SocialTreeNode[] };
    'Yangc/socialNextLevel'(sent: { user_guid: string }): { social_data: SocialTreeNode[] };
    'Yangc/social_consume_list'(sent: { user_guid: string }): { social_list: MatrixConsumeRow[] };
    'Partner/teamFirst'(sent: { userGuid: string }): TeamTree;
    'Partner/teamSecond'(sent: { userGuid: string }): { xiaji: TeamTreeNode[] };
    'Obdbindcount/teamFirst'(sent: { userGuid: string }): TeamTree;
    'Obdbindcount/teamSecond'(sent: { userGuid: string }): { xiaji: TeamTreeNode[] };
    /** The lists stand beside `status` and `msg`, each under the key of its group. */
    'Partner/holder_info'(sent: { user_guid: string }): Record<string, TeamHolderRow[]>;
  }
}
