import { everyPageStands } from '../../../tests/pages';

everyPageStands('shell', {
  index: 'todo',
  'index-frame0': 'todo',
});
