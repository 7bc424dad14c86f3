import { store } from '@/engine/store';

/** Who is logged in; the empty text when nobody is. */
export const userGuid = () => store.get('userGuid') ?? '';

/** 138****0001 */
export const maskTel = (tel: string) => `${tel.slice(0, 3)}****${tel.slice(7)}`;
