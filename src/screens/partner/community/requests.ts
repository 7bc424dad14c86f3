import type { YesNo } from '@/widget/script/url';

export interface CommunityMember {
  guid: string;
  name: string;
  header: string;
  /** YES: has joined the mutual-aid plan. Only in `newMemList` and `noBindList`. */
  issrb?: YesNo;
  /** `yellow`: less than 1 yuan left in the plan; `red`: less than 0.1. */
  name_color?: string;
}
export interface Members {
  list: CommunityMember[];
}

/** Number of people: all, then the directly invited ones by type. */
interface CommunityCounts {
  all: number;
  hhr: number;
  hy: number;
  dhy: number;
  yh: number;
}

interface CommunityMemberProfile {
  header: string;
  name: string;
  /** Total amount spent, in yuan. */
  totalMoney: string;
  user_type: string;
  tel: string;
  /** The real name (真实姓名). */
  agent_name: string;
  regTime: string;
}

/** `limit` "YES" asks for the first few. */
interface MemberListParams {
  userGuid: string;
  limit: YesNo;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Partner/shejiao'(sent: { userGuid: string }): CommunityCounts;
    'Partner/newMemList'(sent: MemberListParams): Members;
    'Partner/noBindList'(sent: MemberListParams): Members;
    'Partner/userList'(sent: { userGuid: string; type: string }): Members;
    'Partner/srbList'(sent: { userGuid: string }): Members;
    /** `date` is a day such as 2026-12-08, or empty for all. */
    'Partner/srbListmore'(sent: { userGuid: string; date: string }): Members;
    'Partner/userInfo'(sent: { userGuid: string }): CommunityMemberProfile;
  }
}
