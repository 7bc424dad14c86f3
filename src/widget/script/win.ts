import { closeToWin, openWin, type OpenWindow, type PageName } from '@/engine/windows';

/** Height of a window's header without the system's status bar. */
export const HEADER_H = 46;

/** What the generic window is opened with. */
export interface WinPageParam {
  /** The name of the window and of its content frame. */
  name: string;
  page: PageName;
  title?: string;
  /** Handed on to the content page. Its presence switches the rules for the way back on. */
  data?: unknown;
  showright?: boolean;
  showrighttext?: string;
  showrightpage?: 'user_info' | 'Appointment-add';
  showrighttype?: 'srb-uplode-img' | 'srb-uplode-imgs';
  car_auth?: boolean;
  backoperation?: string;
  backoperationpage?: string;
}

/** What a content page of the generic window gets. */
export interface WinContent<Data = undefined> { data: Data; headerH: number }

/** Opens a page under the usual header: title, way back and, for some pages, a button at the right. With `keep` an open one comes to the top as it is. */
export const openInWin = ({ keep, evenLate, ...param }: WinPageParam & Pick<OpenWindow, 'keep' | 'evenLate'>) =>
  openWin({ name: param.name, page: 'win', param, keep, evenLate });

/** Opens a web page of the company under a header. */
export const openWeb = (title: string, url: string) => openWin({ name: 'web', page: 'win-web', param: { name: 'web', page: 'agent-aptiude', title, url } });

/** A window with a link at the right of its header, which leads to `subpage` with the same type of data. */
export interface UserWinParam { page: PageName; title: string; subtitle: string; subname?: string; subpage?: PageName; data: { type?: string; [more: string]: unknown } }
export const openInUserWin = (name: string, param: UserWinParam) => openWin({ name, page: 'win-user', param });

/** A page that a server names. One that does not exist says so when it opens. */
export const pageNamed = (name: string) => name as PageName;

/** Closes every window above the named one, or above the start page when that one is not open. */
export const backTo = (name: string) => { if (!closeToWin(name)) closeToWin('root'); };
