import { everyPageStands } from '../../../tests/pages';

everyPageStands('dashcam', {
  'vtl-index-openbigwin': 'todo',
});
