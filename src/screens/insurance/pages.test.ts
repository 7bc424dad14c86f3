import { everyPageStands } from '../../../tests/pages';

everyPageStands('insurance', {
  'bx-index': 'todo',
  'public/bx-all-coms': 'todo',
  'public/bx-all-coms_new': 'todo',
  'public/bnt-day-set': 'todo',
});
