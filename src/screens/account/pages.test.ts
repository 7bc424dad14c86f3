import { everyPageStands } from '../../../tests/pages';

everyPageStands('account', {
  'index-frame4': 'todo',
  'user-personal-info': 'todo',
  'user-setting': 'todo',
  'user-my-message': 'todo',
  golden_bamboo: 'todo',
  'user-the-wallet': 'todo',
  'user-red-bag': 'todo',
  'coin-purse': 'todo',
  'user-gold-bamboo': 'todo',
  'user-delete-bank-card': 'todo',
});
