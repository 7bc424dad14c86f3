import { testEveryPage } from '../../../tests/every-page';

testEveryPage('vehicles', [
  // These then show no wallet balance, and say why.
  'car-illegal-pay',
  'car-oil-pay',
  // Tells that the region isn't served, and closes.
  'car-year-order',
  // Tells why the car's place is unknown, and offers a retry.
  'obd-location',
]);
