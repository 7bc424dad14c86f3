import { everyPageStands } from '../../../tests/pages';

everyPageStands('partner');
