import type { MonthLedger } from '@/widget/script/ledger';
import type { PayOrderInfo, PayWay } from '@/widget/script/pay';

interface UserParams {
  userGuid: string;
}
interface PagedParams extends UserParams {
  page: number;
}

/** The user's balances, and the prices of the partner ranks. */
interface WalletBalance {
  /** The wallet, in yuan. */
  mJin: string;
  new_redPaper: string;
  bamboo: number;
  hhrPrice: string;
  hhrIntro: string;
  partner_city: string;
  partner_city_name: string;
  ysPrice: string;
  ysIntro: string;
}

export interface BankCard {
  id: string;
  bank_name: string;
  bank_num: string;
  user_name: string;
}

interface WithdrawalRequest extends UserParams {
  userName: string;
  money: string;
  /** YHK: bank card. */
  saveType: 'YHK';
  moneyGone: string;
  sign: string;
  withdrawName: string;
}
export interface WithdrawalRecord {
  get_money: string;
  submitTime: string;
  get_time: string;
  withdraw_num: string;
  /** Why it was refused. */
  about: string;
  is_get: 'NO' | 'YES' | 'FAIL';
  get_type: string;
}
export interface RechargeRecord {
  pay_type: string;
  in_time: string;
  money: string;
}

interface LedgerRow {
  tip: string;
  evt: string;
  ct_time: string;
  money?: string;
  income?: string;
  point?: string;
}
interface Ledger {
  page: number;
  totalIn: string;
  totalOut: string;
  list: LedgerRow[];
}
interface MonthParams extends PagedParams {
  month: string;
}

interface PurseEntry {
  tip: string;
  evt: string;
  money: number | string;
  ct_time: string;
  before_money: number | string;
}

interface BambooGroup {
  url: string;
  img: string;
  title: string;
  content: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'My/zova'(sent: UserParams): WalletBalance;
    'Money/addMoney'(sent: UserParams & { money: string; payType: PayWay }): PayOrderInfo;
    'Money/moneyAddList'(sent: PagedParams): { list: RechargeRecord[] };

    'My/listBank'(sent: UserParams): { list: BankCard[] };
    'My/queryBank'(sent: { id: string }): BankCard;
    'My/setBank'(sent: UserParams & { bankNum: string; bankName: string; userName: string }): object;
    'My/delBank'(sent: { id: string }): object;
    'Money/cash'(sent: WithdrawalRequest): object;
    'Money/redPaperCash'(sent: WithdrawalRequest): object;
    'Money/moneyGetList'(sent: PagedParams): { list: WithdrawalRecord[] };
    // The blanks at the end belong to the server's paths.
    'Money/redPaperGetList '(sent: PagedParams): { list: WithdrawalRecord[] };

    'Money/moneylist'(sent: PagedParams): Ledger;
    'Money/bamlist'(sent: PagedParams): Ledger;
    'money/new_redPaperlist '(sent: PagedParams): Ledger;
    'money/new_pointlist'(sent: PagedParams): Ledger;
    'Money/monthMoneylist'(sent: MonthParams): MonthLedger;
    'Money/monthBamlist'(sent: MonthParams): MonthLedger;

    'My/myCoinPurse'(sent: { user_guid: string }): {
      data: { coin_purse: number; yesterday_fix: number; total_fix: number };
    };
    'My/myCoinPurseList'(sent: { user_guid: string; page: number }): {
      page: number;
      coin_purse: number;
      total_fix: number;
      list: PurseEntry[];
    };

    'My/buyBamboo'(sent: { user_guid: string; number: string; pay_type: PayWay }): PayOrderInfo;
    'My/giveBamboo'(sent: { user_guid: string; number: string; tel: string }): object;
    'My/sendBamboo'(sent: { user_guid: string; bamboo_num: string; packet_num: string; type: 'RANDOM' | 'FIXED' }): {
      group_id: string;
      wenzi: string;
      content: BambooGroup;
    };
  }
}
