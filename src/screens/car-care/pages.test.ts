import { everyPageStands } from '../../../tests/pages';

everyPageStands('car-care');
