import { webAddress } from './settings';

/** Where the servers are: paths on the app's own host, which carries each request to the server that its first folder names. */
export const apiPath = '/user/razo51/';
export const vtlapi = '/cloud/';
export const washPath = '/carwash/wash/';
/** The picture host. The names of pictures that a server sends are appended to it. */
export const ossPath = '/picture/';
export const imgPath = `${ossPath}pic/`;
export const imgBuisnessPath = `${ossPath}REPAIR/`;
export const iconImg = `${ossPath}icon/`;

/** A picture or a page with scheme and host, as it must go to a server and to friends, who know nothing of this host. Names of pictures go through `imgUrl` first. */
export const fullAddress = (address: string) => new URL(webAddress(address), location.href).href;
