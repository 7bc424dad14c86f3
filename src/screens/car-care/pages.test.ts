import { everyPageStands } from '../../../tests/pages';

everyPageStands('car-care', {
  todo: [
    'car-wash-paymoney', 'Car-paint', 'Car-paint-pay', 'Car-paint-pays', 'Car-paint-order', 'Car-paint-detail', 'business-detail',
    'business-carwash-evaluate', 'Appointment-add', 'Appointment-details', 'user_info',
  ],
});
