import { testEveryPage } from '../../../tests/every-page';

testEveryPage('account', {
  'have figures only with a 200, and tell why they have none': [
    'index-frame4', 'user-setting', 'golden_bamboo', 'user-the-wallet', 'user-red-bag', 'coin-purse', 'user-gold-bamboo',
  ],
});
