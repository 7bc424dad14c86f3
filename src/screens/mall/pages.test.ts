import { testEveryPage } from '../../../tests/every-page';

testEveryPage('mall', [
  // Tell why they show nothing.
  'shop-list', 'shop-info', 'shop-info1', 'shop-order-comfirm', 'user-order-details', 'user-order-detail', 'user-return',
  'user-successful-applicationc',
]);
