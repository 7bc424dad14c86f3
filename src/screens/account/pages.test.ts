import { everyPageStands } from '../../../tests/pages';

everyPageStands('account');
