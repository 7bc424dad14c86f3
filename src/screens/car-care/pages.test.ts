import { everyPageStands } from '../../../tests/pages';

everyPageStands('car-care', {
  'Car-paint': 'todo',
  'Car-paint-pay': 'todo',
  'wb-details': 'todo',
});
