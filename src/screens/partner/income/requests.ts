import type { MonthLedger } from '@/widget/script/ledger';

interface UserParams {
  userGuid: string;
}
interface PagedParams extends UserParams {
  page: number;
}

/** A partner's income by source, in yuan. */
interface IncomeSplit {
  incomeTotal: string;
  shopIncome: string;
  /** From training. */
  memIncome: string;
  otherIncome: string;
}
interface IncomeRow {
  tip: string;
  income: string;
  time: string;
  evt: string;
}
/** Income that isn't credited yet. `create_time`: earned, `fz_time`: expected. */
interface AwaitedRow {
  tip: string;
  income: string;
  create_time: string;
  fz_time: string;
}

interface CityIncome {
  info: {
    /** Income in yuan: of the city, of the user, of one share. */
    sum_income: string;
    my_fix: string;
    one_fix: string;
    /** Shares that the user holds. */
    num: number;
  };
  /** The first element holds the months. */
  list: { time: string; list: { tip: string; income: string; time: string }[] }[][];
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Partner/yesterdayIncome'(sent: UserParams): IncomeSplit;
    'Partner/monthIncome'(sent: UserParams): IncomeSplit;
    'Partner/totalIncome'(sent: UserParams): IncomeSplit;
    'Partner/incomeList'(sent: PagedParams): { page: number; total_in: string; total_out: string; list: IncomeRow[] };
    'Partner/monthMoneyList'(sent: UserParams & { month: string }): MonthLedger;
    'Partner/waitIncomeLog'(sent: PagedParams): { page: number; total: string; list: AwaitedRow[] };
    'Money/waitIncomeMonth'(sent: PagedParams & { month: string }): MonthLedger;
    /** Transferable income in yuan. */
    'Partner/myIncome'(sent: UserParams): { income: string };
    'Partner/moneyToWallet'(sent: UserParams & { money: string }): object;
    'my/cityHolderFixed'(sent: { user_guid: string }): CityIncome;
  }
}
