import { everyPageStands } from '../../../tests/pages';

everyPageStands('energy', {
  addOil: 'todo',
  'gas-station-details': 'todo',
  charge_title_frame: 'todo',
});
