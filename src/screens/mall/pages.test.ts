import { everyPageStands } from '../../../tests/pages';

everyPageStands('mall');
