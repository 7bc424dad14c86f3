import { store } from '@/engine/store';

/** The city for which goods are listed: where the user was last found, or until then that of the home. */
export const goodsCity = () => store.get('shop_city') || store.get('home_city') || '';
