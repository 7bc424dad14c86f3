import { everyPageStands } from '../../../tests/pages';

everyPageStands('partner', {
  'City-sponsor-pay': 'todo',
  'oa-roll-out': 'todo',
  'oa-index': 'todo',
  'oa-member-info': 'todo',
});
