import { testEveryPage } from '../../../tests/every-page';

testEveryPage('vehicles', {
  'tells why the wallet can\'t be asked': ['car-illegal-pay', 'car-oil-pay'],
  'tells that the region isn\'t served, and closes': ['car-year-order'],
  'tells why nobody knows where the car is, and tries again': ['obd-location'],
});
