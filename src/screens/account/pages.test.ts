import { everyPageStands } from '../../../tests/pages';

everyPageStands('account', {
  todo: [
    'index-frame4', 'user-personal-info', 'user-setting', 'user-my-message', 'golden_bamboo', 'user-the-wallet', 'user-red-bag', 'coin-purse',
    'user-gold-bamboo', 'user-delete-bank-card',
  ],
});
