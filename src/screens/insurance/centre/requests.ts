export interface InsuranceCentre {
  /** How many policies for vehicles the user has, and how many for persons. */
  bx_pay_count: number;
  bx_ren_count: number;
  /** Yesterday's premium, in yuan. */
  bx_yes_price: string;
  /** How many quotes the user has asked for. */
  bx_log_count: number;
  /** Addresses come without a scheme. */
  bx_icon: { icon: string; title: string; url: string }[];
  banner: string;
}

declare module '@/widget/script/url' {
  interface UserService {
    /** `msg` is what the user must know before a quote. */
    'Bx/bxCenter'(sent: { userGuid: string }): InsuranceCentre;
  }
}
