import { whenLoggedIn } from './tk';
import { openUnder } from './win';

/** Opens the page of goods for a user who is logged in. `acId` is the activity in which they are sold. */
export const openGoods = (goods: { pro_guid: string }, acId = '') => whenLoggedIn(() => openUnder('win-noheader', { name: 'shopInfo', title: '', page: 'shop-info', data: { ...goods, ac_id: acId } }));
