import { everyPageStands } from '../../../tests/pages';

everyPageStands('energy', {
  todo: [
    'addOil', 'gas-station-details', 'addoil-orders', 'cardian', 'charge-info', 'charge_title_frame', 'charge',
  ],
});
