/**
 * Describes the parties, text and stored record of contracts, and adds the calls that send a
 * signature and fetch the record to the typed user service; a party's details are all optional.
 */
export interface Party {
  name?: string;
  idcard?: string;
  tel?: string;
  addr?: string;
}
export interface ContractText {
  heading: string;
  preamble: string;
  sections: { title: string; clauses: string[] }[];
}

/** A dashcam agent's contract, as the server stores it. */
export interface AgentContractRecord extends Party {
  id: string;
  valid_start: string;
  valid_end: string;
  sign_time: string;
  /** Full URL of the signature's picture. */
  img_sign: string;
}

declare module '@/widget/script/server-types' {
  interface UserService {
    'Partner/vtagent_sign'(
      sent: Partial<Pick<AgentContractRecord, 'id' | 'valid_start' | 'valid_end' | 'idcard' | 'sign_time'>> & {
        /**
         * Required, whereas the contract's other fields may be left out.
         */
        img_sign: string;
      },
    ): object;
    'Partner/vtagent_query'(sent: { user_guid: string }): { info: AgentContractRecord };
  }
}
