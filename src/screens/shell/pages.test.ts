import { everyPageStands } from '../../../tests/pages';

everyPageStands('shell');
