import { store } from '@/engine/store';

/** Guid of the logged-in user, or ''. */
export const userGuid = () => store.get('userGuid') ?? '';

/** Headers that prove the login to the host. */
export const loginHeaders = () => ({ 'User-Token': store.get('user_token') ?? '', 'User-Guid': userGuid() });

/** Masks a phone number: 138****0001. */
export const maskTel = (tel: string | number = '') => `${String(tel).slice(0, 3)}****${String(tel).slice(7)}`;
