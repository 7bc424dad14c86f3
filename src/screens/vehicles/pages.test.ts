import { everyPageStands } from '../../../tests/pages';

everyPageStands('vehicles');
