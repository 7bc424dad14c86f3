import { everyPageStands } from '../../../tests/pages';

everyPageStands('dashcam', {
  todo: [
    'vtl-shebei-fun', 'vtl-index-openbigwin',
  ],
});
