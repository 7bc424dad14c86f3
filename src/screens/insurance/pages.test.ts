import { testEveryPage } from '../../../tests/every-page';

testEveryPage('insurance', [
  // Tell why they show nothing.
  'bx-index', 'public/bx-all-coms', 'public/bx-all-coms_new', 'public/bnt-day-set', 'bx-jqx-show', 'bx-run', 'bx-money-list', 'jqx-info', 'bx-xu-bao',
  'ds-index',
  // Tell why they show no more than their parameter.
  'bx-buy-year', 'bx-buy-lmk', 'bx-buy-bnt', 'bx-info',
  // Tell why the wallet has no balance.
  'pay-bx', 'pay-crl', 'bx-xubao-pay',
]);
