import { testEveryPage } from '../../../tests/every-page';

testEveryPage('vehicles', [
  // Tell why the wallet can't be asked.
  'car-illegal-pay', 'car-oil-pay',
  // Tells that the region isn't served, and closes.
  'car-year-order',
  // Tells why the car's place is unknown, and offers a retry.
  'obd-location',
]);
