import { everyPageStands } from '../../../tests/pages';

everyPageStands('shared');
