import { testEveryPage } from '../../../tests/every-page';

testEveryPage('shell', [
  // Offer another try, since nothing else fills a home.
  'index',
  'index-frame0',
  // Tell why there are no cities.
  'win',
  'win-blue',
  'win-car-center',
  'win-bye-shenhe',
  'win-grown-center',
  'win-loader',
  'win-noheader',
  'win-oa',
  'win-user',
  'win-order',
]);
