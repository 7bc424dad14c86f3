import { testEveryPage } from '../../../tests/every-page';

testEveryPage('insurance', [
  // These pages have no data if the status is 201, and say why.
  'bx-index',
  'public/bnt-day-set',
  'bx-jqx-show',
  'bx-run',
  'bx-money-list',
  'jqx-info',
  'bx-xu-bao',
  'ds-index',
  // These then show only the data of their parameter, and say why.
  'bx-buy-year',
  'bx-buy-lmk',
  'bx-buy-bnt',
  'bx-info',
  // These then show no wallet balance, and say why.
  'pay-bx',
  'pay-crl',
  'bx-xubao-pay',
]);
