import { testEveryPage } from '../../../tests/every-page';

testEveryPage('mutual-aid');
