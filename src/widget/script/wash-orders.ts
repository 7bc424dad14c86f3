import { whenLoggedIn } from './tk';
import { openInWin } from './win';

export const openWashOrders = () =>
  whenLoggedIn(() => openInWin({ name: 'carWashOrderList', page: 'car-wash-order-list', title: '洗车订单' }));
