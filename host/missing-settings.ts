import type { Partner } from '../src/widget/script/partners';
import { setting, usersAreReal } from './settings';

/** A feature, and the settings that it needs. */
type Feature = [name: string, ...settings: string[]];

/** The features of partners, for which the app asks before it offers them. */
const partnerFeatures: Record<Partner, Feature> = {
  storage: [
    'uploads of photos and videos, so no identity checks, claims and joining of the mutual-aid plan',
    'STORAGE_ENDPOINT',
    'STORAGE_BUCKET',
    'STORAGE_KEY_ID',
    'STORAGE_KEY_SECRET',
  ],
  map: ['addresses, places, routes, fuel stations and bookings of car washes', 'MAP_SERVICE'],
  charging: ['charging of electric cars', 'CHARGING_PARTNER', 'CHARGING_ADDRESS'],
  alipay: ['paying with Alipay', 'ALIPAY_SERVICE'],
  wxpay: ['paying with WeChat Pay', 'WXPAY_SERVICE'],
  fuel: ['fuel prices and orders', 'FUEL_SERVICE'],
  fuelpay: ['paying for fuel', 'FUEL_PAY_PAGES'],
  carwash: ['car washes', 'CARWASH_SERVICE'],
  cloud: ['dashcams', 'DASHCAM_CLOUD'],
  hotspot: ["dashcams' albums, settings and binding, as phones can't reach their Wi-Fi through the host", 'DASHCAM'],
};
const otherFeatures: Feature[] = [
  ['pictures from the servers', 'PICTURE_HOST'],
  ['web pages of the company: friends get links to the app, and users its own terms', 'VITE_WEB_HOST'],
  ['web page that shows invited friends the code', 'VITE_INVITE_PAGE'],
  ['login with WeChat', 'WECHAT_SERVICE', 'WECHAT_APP_ID', 'WECHAT_APP_SECRET'],
  ['messages that dashcams send while the app is open', 'MQTT_BROKER'],
  ['access to the fuel platform', 'FUEL_APP_KEY', 'FUEL_APP_SECRET', 'FUEL_PLATFORM_TYPE'],
  ["suggested inviters from the user's city", 'IP_CITY_SERVICE'],
  ['reports of paid inspections to the agency', 'VITE_INSPECTION_PATH'],
  ['real device model in insurance orders', 'VITE_DEVICE_MODEL'],
  ['working buy button on the page about the dashcam', 'VITE_DASHCAM_GOODS'],
  ['withdrawals', 'VITE_WITHDRAWAL_PREFIX'],
  ["QR code of the mutual-aid plan's customer service", 'VITE_PLAN_SERVICE_CODE'],
  ['agreement for new partners and film of the car wash', 'VITE_TECH_CONTRACT', 'VITE_PACKAGE_FILM'],
  [
    'disclaimer of the dashcam, ETC application and guide, condition of a car, and rules of the mutual-aid plan',
    'VITE_DASHCAM_TERMS',
    'VITE_ETC_APPLY',
    'VITE_ETC_GUIDE',
    'VITE_CAR_CONDITION',
    'VITE_PLAN_RULES',
  ],
  [
    'pictures of the data card, the dashcam, the activities and the lab',
    'VITE_DATA_CARD',
    'VITE_DASHCAM_INTRO',
    'VITE_WASH_ACTIVITY',
    'VITE_MEMBER_ACTIVITY',
    'VITE_LAB_INTRO',
  ],
  [
    "current dates in the activities' rules",
    'VITE_WASH_ACTIVITY_DATES',
    'VITE_MEMBER_ACTIVITY_DATES',
    'VITE_REWARD_DATES',
  ],
  ['streets on the map', 'VITE_MAP_TILES'],
  ['telephone number of customer service', 'VITE_SERVICE_PHONE'],
  [
    'company details in the contracts',
    'VITE_COMPANY_NAME',
    'VITE_COMPANY_ADDRESS',
    'VITE_COMPANY_HEAD',
    'VITE_COMPANY_ACCOUNT',
    'VITE_COMPANY_BANK',
  ],
];
const getUnsetNames = ([, ...names]: Feature) => names.filter(name => !setting(name));

/** Partners that lack a setting. */
export const listMissingPartners = () =>
  Object.entries(partnerFeatures).flatMap(([partner, feature]) => (getUnsetNames(feature).length ? [partner] : []));

/** One line for each feature that lacks settings; none while stand-ins may answer. */
export const getStartupWarnings = () => {
  if (!usersAreReal()) return [];
  return [...Object.values(partnerFeatures), ...otherFeatures].flatMap(feature => {
    const unsetNames = getUnsetNames(feature);
    return unsetNames.length ? [`No ${feature[0]}: ${unsetNames.join(', ')} not set\n`] : [];
  });
};
