import type { Pages, ParamsOf } from '@/engine/windows';
import type { DataOf } from '@/widget/script/win';

/** An example of how to open a page, for tests, the gallery and development. */
export interface Example<Param = unknown> {
  /** The logged-in demo account. Default: `owner`, with three cars. */
  as?: 'owner' | 'newcomer' | 'merchant' | 'partner' | 'guest';
  /** Connects the phone to a dashcam's hotspot. `token`: the dashcam's bind token. */
  hotspot?: { wifi: string; token: string };
  /** Name of the window. Default: the page's name. */
  name?: string;
  title?: string;
  /** Opens the page in the generic window with this data. */
  data?: DataOf<Param>;
  /** Opens the page with this parameter, as a window of its own or as a `frame`. */
  param?: Param extends undefined ? object : Param;
  /** Opens the page as a frame over the start page. The back button closes it, but a `tab` may stay open. */
  frame?: true | 'tab';
  /** More examples for the gallery, by name. Fields left out are taken from this one. */
  variants?: Record<string, Omit<Example<Param>, 'variants'>>;
}

/** One example for each page of `List`. */
export type Examples<List extends Pages> = { [Name in keyof List]: Example<ParamsOf<List>[Name]> };
