export interface Variant {
  headerColour?: 'blue' | 'green' | 'dark' | 'grey';
  backText?: string;
  /** Names the content frame after its page, not after the window. */
  frameNamedByPage?: true;
  /** The content page also gets the header's height. */
  passesHeaderHeight?: true;
  /** No header: the content page draws its own. */
  pageDrawsHeader?: true;
  /** Back returns to the window `data.winName` if `data.status` is set. */
  backToWinName?: true;
  /** Back returns to the window with this name, or to the start page if it isn't open. */
  backTo?: string;
  /** After a purchase, back leads to the mall. */
  returnsToMall?: true;
  /** Shows a web page. Its URL may have no scheme. */
  web?: true;
}

/** Windows with a content frame and, mostly, a header. */
export const variants = {
  'win-car-center': {},
  'win-blue': { headerColour: 'blue', frameNamedByPage: true },
  'win-bye-shenhe': {},
  'win-grown-center': { headerColour: 'green', backToWinName: true },
  'win-help': { web: true },
  'win-loader': { backTo: 'bxIndex' },
  'win-news': { web: true },
  'win-noheader': { pageDrawsHeader: true },
  'win-oa': { headerColour: 'dark', frameNamedByPage: true },
  'win-order': { passesHeaderHeight: true },
  'win-private': { headerColour: 'grey', backText: '返回', web: true },
  'win-user': { frameNamedByPage: true, returnsToMall: true },
  'win-web': { headerColour: 'grey', backText: '返回', web: true },
} satisfies Record<string, Variant>;
