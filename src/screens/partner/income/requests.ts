import type { MonthLedger } from '@/widget/script/ledger';

interface OfUser { userGuid: string }
interface Paged extends OfUser { page: number }

/** Where a partner's income came from, in yuan. */
export interface IncomeSplit {
  incomeTotal: string;
  shopIncome: string;
  /** From training. */
  memIncome: string;
  otherIncome: string;
}
interface IncomeRow { tip: string; income: string; time: string; evt: string }
/** Income that is not credited yet: when it was earned, and when it is expected. */
interface AwaitedRow { tip: string; income: string; create_time: string; fz_time: string }

export interface CityIncome {
  info: {
    /** The whole city's income, the user's own, and that of one share, in yuan. */
    sum_income: string;
    my_fix: string;
    one_fix: string;
    /** Shares that the user holds. */
    num: number;
  };
  /** The months stand in the first element. */
  list: { time: string; list: { tip: string; income: string; time: string }[] }[][];
}

declare module '@/widget/script/url' {
  interface UserService {
    'Partner/yesterdayIncome'(sent: OfUser): IncomeSplit;
    'Partner/monthIncome'(sent: OfUser): IncomeSplit;
    'Partner/totalIncome'(sent: OfUser): IncomeSplit;
    'Partner/incomeList'(sent: Paged): { page: number; total_in: string; total_out: string; list: IncomeRow[] };
    'Partner/monthMoneyList'(sent: OfUser & { month: string }): MonthLedger;
    'Partner/waitIncomeLog'(sent: Paged): { page: number; total: string; list: AwaitedRow[] };
    'Money/waitIncomeMonth'(sent: Paged & { month: string }): MonthLedger;
    /** What can be moved into the wallet, in yuan. */
    'Partner/myIncome'(sent: OfUser): { income: string };
    'Partner/moneyToWallet'(sent: OfUser & { money: string }): object;
    'my/cityHolderFixed'(sent: { user_guid: string }): CityIncome;
  }
}
