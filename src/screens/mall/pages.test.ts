import { everyPageStands } from '../../../tests/pages';

everyPageStands('mall', {
  todo: [
    'index-frame2', 'shop-list', 'shop-info', 'shop-info1', 'shop-comment-list', 'win-cart', 'shop-cart', 'shop-order-comfirm', 'life-circle',
    'user-mall-orders', 'my-orders', 'user-order-details', 'user-order-detail', 'user-fill-evaluation', 'user-more-se', 'user-return',
    'user-success-applay', 'user-successful-applicationc',
  ],
});
