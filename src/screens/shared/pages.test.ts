import { testEveryPage } from '../../../tests/every-page';

testEveryPage('shared', [
  // These pages have no data if the status is 201, and say why.
  'public/bx-all-city',
  'public/bx-all-coms',
  'public/bx-all-coms_new',
]);
