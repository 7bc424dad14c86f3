import { openInWin } from './win';

export const openPaintOrders = () =>
  openInWin({ name: 'car-paint-order', page: 'Car-paint-order', title: '漆面订单', data: {} });
