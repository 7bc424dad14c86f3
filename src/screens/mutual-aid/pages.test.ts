import { everyPageStands } from '../../../tests/pages';

everyPageStands('mutual-aid', {
  'srb-presentation': 'todo',
});
