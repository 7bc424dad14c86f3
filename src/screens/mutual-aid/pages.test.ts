import { everyPageStands } from '../../../tests/pages';

everyPageStands('mutual-aid', {
  todo: [
    'srb-mutual-aid-apply', 'srb-mutual-online-payment', 'share-srb',
  ],
});
