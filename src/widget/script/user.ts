import { store } from '@/engine/store';

/** Who is logged in; the empty text when nobody is. */
export const userGuid = () => store.get('userGuid') ?? '';

/** Says to the host who asks for what only users may have. */
export const loginHeaders = () => ({ 'User-Token': store.get('user_token') ?? '', 'User-Guid': userGuid() });

/** 138****0001; of a shorter number no more than its beginning. */
export const maskTel = (tel: string | number = '') => `${String(tel).slice(0, 3)}****${String(tel).slice(7)}`;
