import { testEveryPage } from '../../../tests/every-page';

testEveryPage('account', [
  // Tell why they have no figures.
  'index-frame4',
  'user-setting',
  'golden_bamboo',
  'user-the-wallet',
  'user-red-bag',
  'coin-purse',
  'user-gold-bamboo',
]);
