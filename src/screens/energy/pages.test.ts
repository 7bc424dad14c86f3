import { everyPageStands } from '../../../tests/pages';

everyPageStands('energy');
