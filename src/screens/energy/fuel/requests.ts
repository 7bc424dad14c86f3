import type { FuelPriceRow } from '@/widget/script/fuel';

/** An order that was paid from the user's fuel quota. */
export interface FuelQuotaDeduction {
  orderTime: string;
  orderId: string;
  amountPay: string | number;
}
export interface FuelQuota {
  money?: string | number;
  list?: FuelQuotaDeduction[];
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** Fields go as path segments: /gasIds/GS1004/phone/138… */
    'Jiayou/gasInfo'(sent: { gasIds: string; phone: string }): { list: FuelPriceRow[] };
    /** The code by which the fuel platform's pay page knows the user. */
    'Jiayou/getSecretCode'(sent: { phone: string }): RawReply<{ code: number | string; result?: string }>;
    'Jiayou/allowGas'(sent: { user_guid: string }): object;
    'Jiayou/jiaYouKouKuan'(sent: { user_guid: string }): RawReply<FuelQuota>;
  }
}
