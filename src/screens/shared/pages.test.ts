import { testEveryPage } from '../../../tests/every-page';

testEveryPage('shared');
