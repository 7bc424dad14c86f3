import { everyPageStands } from '../../../tests/pages';

everyPageStands('promotions', {
  todo: [
    'user-mb-select-packages', 'user-mb-gift', 'user-mb-298', 'user-mb-gift-share', 'user-grown-center', 'user-mission-center', 'redmoy',
    'user-recommend-courteous', '298activity/index/index', 'menberIvitation/index/index', 'menberIvitation/redeem/redeem',
    'menberIvitation/record/record', 'hd-kanjia-order', 'tl-center',
  ],
});
