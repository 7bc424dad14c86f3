import { everyPageStands } from '../../../tests/pages';

everyPageStands('promotions');
