import type { Partner } from '../src/widget/script/partners';
import { setting, usersAreReal } from './settings';

/** Features, and the settings that each one needs. */
const requiredSettings = {
  'addresses, places, routes, fuel stations and bookings of car washes': ['MAP_SERVICE'],
  'uploads of photos and videos, so no identity checks, claims and joining of the mutual-aid plan': [
    'STORAGE_ENDPOINT',
    'STORAGE_BUCKET',
    'STORAGE_KEY_ID',
    'STORAGE_KEY_SECRET',
  ],
  'pictures from the servers': ['PICTURE_HOST'],
  'web pages of the company: friends get links to the app, and users its own terms': ['VITE_WEB_HOST'],
  'web page that shows invited friends the code': ['VITE_INVITE_PAGE'],
  'paying with Alipay': ['ALIPAY_SERVICE'],
  'paying with WeChat Pay': ['WXPAY_SERVICE'],
  'login with WeChat': ['WECHAT_SERVICE', 'WECHAT_APP_ID', 'WECHAT_APP_SECRET'],
  dashcams: ['DASHCAM_CLOUD', 'MQTT_BROKER'],
  "dashcams' albums, settings and binding, as phones can't reach their Wi-Fi through the host": ['DASHCAM'],
  'car washes': ['CARWASH_SERVICE'],
  'fuel prices and orders': ['FUEL_SERVICE', 'FUEL_APP_KEY', 'FUEL_APP_SECRET', 'FUEL_PLATFORM_TYPE'],
  'paying for fuel': ['FUEL_PAY_PAGES'],
  'charging of electric cars': ['CHARGING_PARTNER', 'CHARGING_ADDRESS'],
  "suggested inviters from the user's city": ['IP_CITY_SERVICE'],
  'reports of paid inspections to the agency': ['VITE_INSPECTION_PATH'],
  'real device model in insurance orders': ['VITE_DEVICE_MODEL'],
  'working buy button on the page about the dashcam': ['VITE_DASHCAM_GOODS'],
  withdrawals: ['VITE_WITHDRAWAL_PREFIX'],
  "QR code of the mutual-aid plan's customer service": ['VITE_PLAN_SERVICE_CODE'],
  'agreement for new partners and film of the car wash': ['VITE_TECH_CONTRACT', 'VITE_PACKAGE_FILM'],
  'disclaimer of the dashcam, ETC application and guide, condition of a car, and rules of the mutual-aid plan': [
    'VITE_DASHCAM_TERMS',
    'VITE_ETC_APPLY',
    'VITE_ETC_GUIDE',
    'VITE_CAR_CONDITION',
    'VITE_PLAN_RULES',
  ],
  'pictures of the data card, the dashcam, the activities and the lab': [
    'VITE_DATA_CARD',
    'VITE_DASHCAM_INTRO',
    'VITE_WASH_ACTIVITY',
    'VITE_MEMBER_ACTIVITY',
    'VITE_LAB_INTRO',
  ],
  'streets on the map': ['VITE_MAP_TILES'],
  'telephone number of customer service': ['VITE_SERVICE_PHONE'],
  'company details in the contracts': [
    'VITE_COMPANY_NAME',
    'VITE_COMPANY_ADDRESS',
    'VITE_COMPANY_HEAD',
    'VITE_COMPANY_ACCOUNT',
    'VITE_COMPANY_BANK',
  ],
} satisfies Record<string, string[]>;
const getUnsetNames = (names: string[]) => names.filter(name => !setting(name));

/** Partners that the app asks for before it offers a feature. */
const featuresOfPartners: Record<Partner, keyof typeof requiredSettings> = {
  storage: 'uploads of photos and videos, so no identity checks, claims and joining of the mutual-aid plan',
  map: 'addresses, places, routes, fuel stations and bookings of car washes',
  charging: 'charging of electric cars',
  alipay: 'paying with Alipay',
  wxpay: 'paying with WeChat Pay',
  fuelpay: 'paying for fuel',
  hotspot: "dashcams' albums, settings and binding, as phones can't reach their Wi-Fi through the host",
};
/** Partners that lack a setting. */
export const listMissingPartners = () =>
  Object.entries(featuresOfPartners).flatMap(([partner, feature]) =>
    getUnsetNames(requiredSettings[feature]).length ? [partner] : [],
  );

/** One line for each feature that lacks settings; none while stand-ins may answer. */
export const getStartupWarnings = () => {
  if (!usersAreReal()) return [];
  return Object.entries(requiredSettings).flatMap(([feature, names]) => {
    const unsetNames = getUnsetNames(names);
    return unsetNames.length ? [`No ${feature}: ${unsetNames.join(', ')} not set\n`] : [];
  });
};
