import { store } from '@/engine/store';

/** City for the goods list: where the user was last located, else the home page's city. */
export const getGoodsCity = () => store.get('shop_city') || store.get('home_city') || '';
