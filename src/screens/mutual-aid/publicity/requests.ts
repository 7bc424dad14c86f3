import type { SrbPublicCase } from '../claims/requests';

interface CasePage {
  count: number;
  list: SrbPublicCase[];
}
/** The plan's bank balance on a day, with a picture of the bank's statement. */
export interface BankBalance {
  time: string;
  money: number | string;
  img: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** `onway`: cases on public display, `finish`: closed ones; with the plan's totals. */
    'REPAIR/publicity'(sent: { page: number }): {
      remain_totalmoney: string;
      pay_totalmoney: string;
      onway: CasePage;
      finish: CasePage;
    };
    'REPAIR/bankpub'(): RawReply<BankBalance[]>;
  }
}
