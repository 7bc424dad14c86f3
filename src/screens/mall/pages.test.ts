import { everyPageStands } from '../../../tests/pages';

everyPageStands('mall', {
  'shop-order-comfirm': 'todo',
  'user-order-details': 'todo',
  'user-order-detail': 'todo',
  'shop-info': 'todo',
  'shop-info1': 'todo',
});
