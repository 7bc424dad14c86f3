import { openWhenLoggedIn } from '@/widget/script/tk';

/** Paths whose replies change with the cart. */
export const cartPaths = ['Shop/shopCart', 'Shop/getShopNum'] as const;

export const openCart = () =>
  openWhenLoggedIn({ name: 'shopCart', page: 'win-cart', param: { title: '购物车', page: 'shop-cart' } });
