import { testEveryPage } from '../../../tests/every-page';

testEveryPage('promotions', [
  // Tell why there is nothing.
  'user-mb-select-packages',
  'user-mb-gift',
  'user-mb-298',
  'user-mb-gift-share',
  '298activity/index/index',
  'menberIvitation/index/index',
  'menberIvitation/redeem/redeem',
  'menberIvitation/record/record',
]);
