import { everyPageStands } from '../../../tests/pages';

everyPageStands('insurance');
