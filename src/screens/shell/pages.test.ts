import { everyPageStands } from '../../../tests/pages';

everyPageStands('shell', {
  todo: [
    'index', 'win', 'win-blue', 'win-car-center', 'win-bye-shenhe', 'win-grown-center', 'win-loader', 'win-noheader', 'win-oa', 'win-user',
    'win-order', 'index2', '首页参考', 'index-map', 'new-index-frame0', 'index-frame0', 'public/bx-all-city',
  ],
});
