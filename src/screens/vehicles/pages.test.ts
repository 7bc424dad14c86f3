import { everyPageStands } from '../../../tests/pages';

everyPageStands('vehicles', {
  todo: [
    'car-value-computed', 'car-illegal-pay', 'car-year-order', 'odb-my-odb', 'car-obd-center', 'obd-location', 'odb_housekeeper', 'drive-line',
    'drive-action', 'car-alarm-set', 'car-oil-pay',
  ],
});
