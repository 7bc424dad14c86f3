import { everyPageStands } from '../../../tests/pages';

everyPageStands('vehicles', {
  'odb-my-odb': 'todo',
  'car-obd-center': 'todo',
  'obd-location': 'todo',
  'car-alarm-set': 'todo',
  'car-year-order': 'todo',
  'car-order-detail': 'todo',
  'car-oil-order-info': 'todo',
  'car-wait-pay': 'todo',
});
