import { everyPageStands } from '../../../tests/pages';

everyPageStands('insurance', {
  todo: [
    'bx-index', 'public/bx-all-coms', 'public/bx-all-coms_new', 'bx-buy-year', 'bx-buy-lmk', 'bx-buy-bnt', 'public/bnt-day-set', 'bx-jqx-show',
    'pay-bx', 'pay-crl', 'bx-info', 'bx-run', 'bx-money-list', 'jqx-info', 'bx-xu-bao', 'bx-xubao-pay', 'ds-index',
  ],
});
