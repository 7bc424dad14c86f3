import { testEveryPage } from '../../../tests/every-page';

testEveryPage('insurance', {
  'tells why it shows nothing': [
    'bx-index', 'public/bx-all-coms', 'public/bx-all-coms_new', 'public/bnt-day-set', 'bx-jqx-show', 'bx-run', 'bx-money-list', 'jqx-info', 'bx-xu-bao', 'ds-index',
  ],
  'tells why it knows no more than it was opened with': ['bx-buy-year', 'bx-buy-lmk', 'bx-buy-bnt', 'bx-info'],
  'tells why the wallet has no balance': ['pay-bx', 'pay-crl', 'bx-xubao-pay'],
});
