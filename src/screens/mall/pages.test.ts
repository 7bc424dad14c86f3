import { testEveryPage } from '../../../tests/every-page';

testEveryPage('mall', [
  // These pages have no data if the status is 201, and say why.
  'shop-list',
  'shop-info',
  'shop-info1',
  'shop-order-comfirm',
  'user-order-details',
  'user-order-detail',
  'user-return',
  'user-successful-applicationc',
]);
