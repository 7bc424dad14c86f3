declare module '@/engine/events' {
  interface Events {
    /** A dashcam agent's signature, as a URL. */
    Issign: { imgurl: string };
    /**
     * The user has signed the contract on city shares: the signature's file name, or '' if an earlier signature stays.
     */
    autograph: { autographimg: string };
    /** Cities with a bonus pool, for the menu in the header. */
    showList: { data: { title: string }[] };
    /** The user has chosen a city in the header's menu of bonus pools. */
    showClick: { index: number };
    /** The user wants to send another application as an agent or distributor, or for stock. */
    iscloserecord: { key1: 'yes' };
  }
}
export {};
