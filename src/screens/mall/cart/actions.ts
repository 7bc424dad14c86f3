import { openWin } from '@/engine/windows';

/** Paths whose replies change with the cart. */
export const cartPaths = ['Shop/shopCart', 'Shop/getShopNum'] as const;

export const openCart = () =>
  openWin({ name: 'shopCart', page: 'win-cart', param: { title: '购物车', page: 'shop-cart' } });
