import { openWin } from '@/engine/windows';
import { whenLoggedIn } from './tk';
import { userGuid } from './user';

/** Opens the page of goods for a user who is logged in. `acId` is the activity in which they are sold. */
export const openGoods = (goods: { pro_guid: string }, acId = '') => whenLoggedIn(() => openWin({
  name: 'shopInfo', page: 'win-noheader', param: { name: 'shopInfo', title: '', page: 'shop-info', data: { ...goods, ac_id: acId, userGuid: userGuid() } },
}));
