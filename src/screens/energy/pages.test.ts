import { testEveryPage } from '../../../tests/every-page';

testEveryPage('energy', {
  'tells why no fuel can be bought': ['addOil', 'gas-station-details'],
  'asks the fuel platform only for a user whom the service knows': ['addoil-orders'],
});
