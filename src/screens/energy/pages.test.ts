import { testEveryPage } from '../../../tests/every-page';

testEveryPage('energy', [
  // Tell why no fuel can be bought.
  'addOil',
  'gas-station-details',
  // The host asks the fuel platform only for users whom the user service knows.
  'addoil-orders',
]);
