/** Where the servers are: paths on the app's own host, which carries each request to the server that its first folder names. */
export const apiPath = '/user/razo51/';
export const vtlapi = '/cloud/';
export const washPath = '/carwash/wash/';
/** The picture host. The names of pictures that a server sends are appended to it. */
export const ossPath = '/picture/';
export const imgPath = `${ossPath}pic/`;
export const imgBuisnessPath = `${ossPath}REPAIR/`;
export const iconImg = `${ossPath}icon/`;
