import { getStatusBarHeight } from '@/engine/device';
import { showToast } from '@/engine/dialogs';
import {
  closeWinsAbove,
  type DynamicPage,
  openWin,
  type OpenWindowOptions,
  type PageName,
  type ParamOf,
} from '@/engine/windows';
import { openWhenLoggedIn } from './tk';

const HEADER_PX = 46;
/** Height of a window's header with the system's status bar, in pixels. */
export const getHeaderHeight = () => HEADER_PX + getStatusBarHeight();

/** Parameter of the generic window `win`. */
export interface WinPageParam extends WinOptions {
  page: PageName;
  /** Passed to the content page. If set, Back follows `backRules`, unless the page calls `useLeaveQuestion`. */
  data?: unknown;
}
interface WinOptions {
  /** The name of the content frame, and of the window unless `windowName` gives it another. */
  name: string;
  title?: string;
  showright?: boolean;
  showrighttext?: string;
  showrightpage?: 'user_info';
  showrighttype?: 'srb-uplode-img' | 'srb-uplode-imgs';
  /** Back leads to the centre of the mutual-aid plan. */
  car_auth?: boolean;
  /** With any text, Back leads to the start page; with `data.isvtlindex` to the window `backoperationpage`. */
  backoperation?: string;
  backoperationpage?: string;
}

/** Link at the right of the header; it opens `subpage` with the same `data.type`. */
interface HeaderLink {
  subtitle?: string;
  subname?: string;
  subpage?: PageName;
}

/** Fields of `data` that the header reads, mostly for the back button. */
export interface HeaderData {
  type?: string;
  srbcomback?: unknown;
  srbmutual?: string;
  isvtlindex?: boolean;
  goods?: string;
  frameName?: string;
  status?: unknown;
  winName?: string;
}

/** Parameter of the window's content page. */
export interface WinContent<Data = undefined> {
  data: Data;
  headerH: number;
}

/** Type of `data` in a page's parameter. */
export type DataOf<Param> = [Param] extends [never]
  ? never
  : Exclude<Param, undefined> extends { data?: infer Data }
    ? Data
    : [keyof Param] extends [never]
      ? unknown
      : never;
/** A content page and the `data` that it needs. */
type ContentPage<Name extends PageName> = { page: Name } & DataOption<DataOf<ParamOf<Name>>>;
type DataOption<Data> = undefined extends Data
  ? { data?: Data | (Data & HeaderData) }
  : { data: Data | (Data & HeaderData) };

/** Opens a page in a window with the usual header. */
export function openInWin<Name extends PageName>({
  evenIfLeft,
  ...param
}: WinOptions & ContentPage<Name> & Pick<OpenWindowOptions, 'evenIfLeft'>) {
  openWin({ name: param.name, page: 'win', param, evenIfLeft });
}

/** Like `openInWin`, for a page that needs a login; guests log in first. */
export const openInWinWhenLoggedIn = <Name extends PageName>(param: WinOptions & ContentPage<Name>) =>
  openWhenLoggedIn({ name: param.name, page: 'win', param });

type Header =
  | 'win'
  | 'win-bye-shenhe'
  | 'win-car-center'
  | 'win-cash'
  | 'win-loader'
  | 'win-noheader'
  | 'win-oa'
  | 'win-order'
  | 'win-user';
type HeaderWindow<Name extends PageName> = WinOptions & HeaderLink & { windowName?: string } & ContentPage<Name>;
/** Options for opening a window that shows a page below this header. */
export const createWindow = <Name extends PageName>(header: Header, { windowName, ...param }: HeaderWindow<Name>) => ({
  name: windowName ?? param.name,
  page: header,
  param,
});
/** Like `openInWin`, but with another header or window name. */
export const openWithHeader = <Name extends PageName>(header: Header, options: HeaderWindow<Name>) =>
  openWin(createWindow(header, options));

const createWebWindow = (title: string, url: string) =>
  ({ name: 'web', page: 'win-web', param: { name: 'web', page: 'agent-aptiude', title, url } }) as const;
/** Opens a web page under a header. Without a URL, which the company may not have set, the user is told. */
export function openWeb(title: string, url: string) {
  if (!url) return showToast(`${title}暂未提供，请联系客服`, 'middle');
  openWin(createWebWindow(title, url));
}
/** Like `openWeb`, for a page that needs a login; guests log in first. */
export const openWebWhenLoggedIn = (title: string, url: string) => openWhenLoggedIn(createWebWindow(title, url));

/** Opens a web page without the browser's cached copy. */
export const openUncachedWeb = (title: string, url: string) =>
  openWeb(title, `${url}${url.includes('?') ? '&' : '?'}time=${Date.now()}`);

/**
 * Page name for a text from a server, which may be a file path such as `./news/list.html`. An unknown page shows an
 * error when opened.
 */
export const toPageName = (name: string) => name.replace(/^\.\/|\.html$/g, '') as DynamicPage;

/** Closes every window above the named one, or above the start page when that one is not open. */
export const goBackTo = (name: string) => {
  if (!closeWinsAbove(name)) closeWinsAbove('root');
};
