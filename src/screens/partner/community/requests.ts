export interface CommunityMember {
  guid: string;
  name: string;
  header: string;
  /** Whether the member has joined the mutual-aid plan; only the newest members tell. */
  issrb?: 'YES' | 'NO';
  /** Marks who has little left in the plan: yellow below 1 yuan, red below 0.1. */
  name_color?: string;
}
export interface Members { list: CommunityMember[] }

/** How many people there are: all, then those whom the partner has invited in person, by what they are. */
interface CommunityCounts { all: number; hhr: number; hy: number; dhy: number; yh: number }

interface CommunityMemberProfile {
  header: string;
  name: string;
  /** All that the member has spent, in yuan. */
  totalMoney: string;
  user_type: string;
  tel: string;
  /** The name in the member's papers. */
  agent_name: string;
  regTime: string;
}

/** `limit` "YES" asks for the first few. */
interface Asked { userGuid: string; limit: 'YES' | 'NO' }

declare module '@/widget/script/url' {
  interface UserService {
    'Partner/shejiao'(sent: { userGuid: string }): CommunityCounts;
    'Partner/newMemList'(sent: Asked): Members;
    'Partner/noBindList'(sent: Asked): Members;
    'Partner/userList'(sent: { userGuid: string; type: string }): Members;
    'Partner/srbList'(sent: { userGuid: string }): Members;
    /** `date` is a day such as 2026-12-08, or empty for all. */
    'Partner/srbListmore'(sent: { userGuid: string; date: string }): Members;
    'Partner/userInfo'(sent: { userGuid: string }): CommunityMemberProfile;
  }
}
