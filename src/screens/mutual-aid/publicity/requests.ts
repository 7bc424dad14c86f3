import type { SrbPublicCase } from '../claims/requests';

export interface CasePage { count: number; list: SrbPublicCase[] }
/** What lay on the plan's bank account on a day, and the bank's own paper about it. */
export interface BankBalance { time: string; money: number | string; img: string }

declare module '@/widget/script/url' {
  interface UserService {
    /** The cases that are still open to questions, and those that are done, with the plan's money. */
    'REPAIR/publicity'(sent: { page: number }): { remain_totalmoney: string; pay_totalmoney: string; onway: CasePage; finish: CasePage };
    'REPAIR/bankpub'(): Bare<BankBalance[]>;
  }
}
