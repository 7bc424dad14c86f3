import { everyPageStands } from '../../../tests/pages';

everyPageStands('promotions', {
  'user-mb-298': 'todo',
  'user-mb-gift-share': 'todo',
  'hd-kanjia-order': 'todo',
  'tl-center': 'todo',
});
