import { store } from '@/engine/store';
import { imgPath } from './server-paths';

/** Guid of the logged-in user, or ''. */
export const userGuid = () => store.get('userGuid') ?? '';

/** Headers that prove the login to the host. */
export const getLoginHeaders = () => ({ 'User-Token': store.get('user_token') ?? '', 'User-Guid': userGuid() });

/** URL of the user's picture: `fileName` from the server, else that of the WeChat account, else a drawing. */
export const getOwnAvatarUrl = (fileName?: string) =>
  fileName ? imgPath + fileName : store.get('wxHeaderImg') || '/icon/user_header.svg';

/** Masks a phone number: 138****0001. */
export const maskTel = (tel: string | number = '') => `${String(tel).slice(0, 3)}****${String(tel).slice(7)}`;
