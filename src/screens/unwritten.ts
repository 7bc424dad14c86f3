/**
 * Pages that others open and that are still to be written. Opening one shows a notice that names it.
 * Whoever writes a page takes its name out here and gives it to the `pages.ts` of its part.
 */
export const unwritten = [
  // public
  'public/bx-all-coms', 'public/bx-all-coms_new', 'public/bnt-day-set',
  'public/drive-index-footernav',
  // insurance
  'bx-index', 'zizhuBx', 'car-info-comfirm', 'bx-bdinfo', 'bx-company-list', 'bx-type-list', 'bx-type-list_new', 'car-owner',
  'win-loader', 'bx-bj-complete', 'bx-log-list', 'bx-bj-list', 'bx-bj-info', 'bx-buy-year', 'bx-buy-lmk', 'bx-buy-bnt',
  'bx-buy-crl', 'bx-year-show', 'bx-lmk-show', 'bx-bnt-show', 'bx-crl-show', 'bx-jqx-show', 'pay-bx', 'pay-crl', 'bx-xu-bao',
  'bx-xubao-pay', 'my-bx', 'bx-info', 'bx-run', 'bx-money-list', 'bx-list', 'jqx-info', 'ds-index', 'ds-info', 'ds-activation',
  // mutual-aid
  'minor-repair-vehicle', 'srb-index', 'srb-join-we', 'srb-pay-meony', 'srb-recharge-record', 'sign-zhifubao', 'srb-my-center',
  'srb-common-problem', 'srb-mutual-aid', 'srb-contact-customer-service', 'srb-about', 'srb-my-guarantee',
  'srb-mutual-aid-application', 'srb-mutual-aid-img', 'srb-mutual-aid-success', 'srb-mutual-aid-apply',
  'srb-mutual-online-payment', 'srb-mutual-aid-record', 'srb-uplode-img', 'srb-uplode-imgs', 'srb-uplode-audit-failure',
  'srb-uplode-img-exhibition', 'srb-publicity', 'srb-publicity-details', 'srb-event-details', 'srb-presentation', 'share-srb',
  'srb-la-tj',
  // car-care
  'Car-paint', 'Car-paint-face-conversion', 'Car-paint-pay', 'Car-paint-pays', 'Car-paint-order', 'Car-paint-detail',
  'business-lists', 'business-lists-screen', 'business-detail', 'business-all-comments', 'business-carwash-evaluate',
  'business-carwash-evalutedetail', 'Appointment-add', 'Appointment-details', 'car-wash-server-list',
  'car-wash-server-detail', 'car-wash-yuyue', 'car-wash-coupon', 'win-wash-location', 'car-wash-location',
  'car-wash-search-addr-list', 'win-wash-time', 'car-wash-yuyue-time1', 'car-wash-yuyue-time2', 'car-wash-yuyue-time3',
  'car-wash-yuyue-time4', 'car-wash-yuyue-time5', 'car-wash-paymoney', 'win-car-wash', 'car-wash-order-list',
  'car-wash-order-info', 'car-wash-order-qx', 'car-wash-order-evaluate',
 
  // mall
  'index-frame2', 'shop-search-page', 'shop-list', 'shop-info', 'shop-store-choose', 'shop-pro-share', 'shop-comment-list',
  'win-cart', 'shop-cart', 'shop-order-comfirm', 'user-mall-orders', 'user-order-details', 'user-order-detail', 'user-more-se',
  'user-return', 'user-success-applay', 'user-successful-applicationa', 'user-successful-applicationb',
  'user-successful-applicationc', 'user-successful-applicationd', 'user-successful-applicatione', 'user-successful-applicationf',
  'user-fill-evaluation', 'user-shop-logistics', 'life-circle', 'search-life', 'life-circle-list', 'life-circle-plus',
  'life-for-pay', 'life-for-payok', 'Shop-for-details', 'shop-for-details-plus', 'shop-for-pay',
  'shop-for-payok',
  // energy
  'addOil', 'gas-station-details', 'addoil-loadwin', 'addoil-payment', 'addoil-orders', 'order-details', 'addoil-quotalist',
  'addoil-like', 'addoil-help', 'cardian', 'charge-info', 'charge_title_frame', 'drive-nagative', 'drive-nearby', 'drive-sos',
  'drive-taxi', 'index-frame5',
  // partner
  'oa-partner-signature', 'sign', 'vtl-aggrement', 'oa-contract', 'City-sponsor-choose', 'City-sponsor-pay',
  'oa-holder-contract', 'oa-operator-contract', 'cityyys', 'yyssc', 'yysqx', 'yyssq', 'user-apply-agent', 'user-apply-record',
  'user-apply-wait', 'user-apply-success', 'user-apply-fail',
  // promotions
  'user-activity', 'user-mb-select-packages', 'user-mb-gift', 'user-mb-298', 'user-mb-gift-share', 'user-mb-notice',
  'user-mb-pay-order', 'user-mb-center', 'user-grown-center', 'user-how-to-get', 'user-mission-center', 'redmoy', 'redmoygz',
  'remoy0', '298activity/index/index', 'menberIvitation/index/index', '298activity/info/info', 'menberIvitation/info/info',
  'menberIvitation/redeem/redeem', 'menberIvitation/record/record', 'menberIvitation/model/model', 'hd-kanJia',
  'hd-kanjia-order', 'tl-index', 'tl-center', 'user-recommend-courteous', 'jy-new-people', 'jygm-fengxiang', 'member-month',
] as const;
