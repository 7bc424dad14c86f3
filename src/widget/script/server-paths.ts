import { addUrlScheme } from './settings';

/** Server URLs: paths on our own host, which forwards each request by its first folder. */
export const apiPath = '/user/razo51/';
export const vtlapi = '/cloud/';
export const washPath = '/carwash/wash/';
/** Base URL for picture names that servers send. */
export const ossPath = '/picture/';
export const imgPath = `${ossPath}pic/`;
export const imgBuisnessPath = `${ossPath}REPAIR/`;
export const iconImg = `${ossPath}icon/`;

/** Absolute URL of a picture or page, for servers and shared links. For picture names call `imgUrl` first. */
export const toAbsoluteUrl = (url: string) => new URL(addUrlScheme(url), location.href).href;
