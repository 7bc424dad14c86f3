export interface Variant {
  look?: 'blue' | 'green' | 'dark' | 'grey';
  backText?: string;
  /** The content frame bears the name of its page, not that of the window. */
  frameIsPage?: true;
  /** The content page also gets the header's height. */
  tellsHeader?: true;
  /** The content covers the header and draws its own. */
  covered?: true;
  /** Back may close to the window that the opener names. */
  backToNamed?: true;
  /** The way back closes everything above the window of this name. */
  backTo?: string;
  /** After a purchase the way back leads to the mall. */
  sells?: true;
  /** Shows a web address, which comes whole or without its scheme. */
  web?: 'whole' | 'bare';
}

/** The windows that are a header and a frame and no more. */
export const variants = {
  'win-car-center': {},
  'win-blue': { look: 'blue', frameIsPage: true },
  'win-bye-shenhe': {},
  'win-grown-center': { look: 'green', backToNamed: true },
  'win-help': { web: 'whole' },
  'win-loader': { backTo: 'bxIndex' },
  'win-news': { web: 'bare' },
  'win-noheader': { covered: true },
  'win-oa': { look: 'dark', frameIsPage: true },
  'win-order': { tellsHeader: true },
  'win-private': { look: 'grey', backText: '返回', web: 'bare' },
  'win-user': { frameIsPage: true, sells: true },
  'win-web': { look: 'grey', backText: '返回', web: 'bare' },
} satisfies Record<string, Variant>;
