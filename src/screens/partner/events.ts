declare module '@/engine/events' {
  interface Events {
    /** The picture of a signature: of a dashcam agent, and of a city's contract. */
    Issign: { imgurl: string };
    autograph: { autographimg: string };
    /** The cities of a bonus pool for the menu in the header, and the one that was chosen there. */
    showList: { data: { title: string }[] };
    showClick: { index: number };
    iscloserecord: { key1: 'yes' };
  }
}
export {};
