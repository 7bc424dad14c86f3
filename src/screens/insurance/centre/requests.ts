export interface InsuranceCentre {
  /** Number of vehicle policies, and of personal policies. */
  bx_pay_count: number;
  bx_ren_count: number;
  /** Yesterday's premium, in yuan. */
  bx_yes_price: string;
  /** Number of quote requests; each can ask several insurers. */
  bx_log_count: number;
  /** URLs without a scheme. */
  bx_icon: { icon: string; title: string; url: string }[];
  banner: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    /** `msg`: notice to show before a quote. */
    'Bx/bxCenter'(sent: { userGuid: string }): InsuranceCentre;
  }
}
