declare module '@/engine/events' {
  interface Events {
    /** A dashcam agent's signature, as a URL. */
    Issign: { imgurl: string };
    /** The signature of a city's contract, as a file name. */
    autograph: { autographimg: string };
    /** Cities with a bonus pool, for the menu in the header. */
    showList: { data: { title: string }[] };
    /** A city was chosen in that menu. */
    showClick: { index: number };
    /** The user starts a new application. */
    iscloserecord: { key1: 'yes' };
  }
}
export {};
