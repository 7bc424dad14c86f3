import { everyPageStands } from '../../../tests/pages';

everyPageStands('mutual-aid');
