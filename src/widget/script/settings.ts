import { usersAreReal } from '@/engine/phone';

/** Text for trials; empty for real users. */
export const trialOnly = (text: string) => (usersAreReal ? '' : text);

/** The day in UTC, near enough for trials. Negative numbers give days to come. */
const getDay = (daysAgo: number) => new Date(Date.now() - daysAgo * 86_400_000).toISOString().slice(0, 10);
/** Dates of an activity; trials see one that runs today. */
const getActivityDates = (realDates: string) => (usersAreReal ? realDates : `${getDay(20)} 至 ${getDay(-20)} 24:00`);

const webHost = import.meta.env.VITE_WEB_HOST || trialOnly(`${location.host}/web`);
const shareHost = import.meta.env.VITE_SHARE_HOST || webHost;

/**
 * Build settings, explained in `.env.example`; empty values count as missing. Everybody can read them in the built app,
 * so secrets of the company stay in the host.
 */
export const settings = {
  servicePhone: import.meta.env.VITE_SERVICE_PHONE || trialOnly('400-8816-968'),
  /** Phone number of the road rescue, or else of customer service. */
  rescuePhone: import.meta.env.VITE_RESCUE_PHONE || import.meta.env.VITE_SERVICE_PHONE || trialOnly('400-8816-968'),
  /** The account of the mini program for maintenance. */
  careProgram: import.meta.env.VITE_CARE_PROGRAM || 'gh_mirelo_care',
  /** The account of the mini program for car washes. */
  washProgram: import.meta.env.VITE_WASH_PROGRAM || 'gh_mirelo_wash',
  /** The account of the mini program that new users are invited to. */
  inviteProgram: import.meta.env.VITE_INVITE_PROGRAM || import.meta.env.VITE_WASH_PROGRAM || 'gh_mirelo_wash',
  /** Guid of the car-wash package; `packageFilm` is the web page with its video. */
  washPackage: import.meta.env.VITE_WASH_PACKAGE || '7e06dec4ff0a179c5ed535d9e980dce2',
  packageFilm: import.meta.env.VITE_PACKAGE_FILM || trialOnly(`${location.host}/web/company/washFilm.html`),
  /** Web page with the agreement for new partners. */
  techContract: import.meta.env.VITE_TECH_CONTRACT || trialOnly(`${location.host}/web/company/techContract.html`),
  /** The model of the device that reports how a car is used, as insurance orders name it. */
  deviceModel: import.meta.env.VITE_DEVICE_MODEL || 'KELVARD-1',
  /** Invitation code for members without one. */
  inviteCode: import.meta.env.VITE_INVITE_CODE || '5268753',
  /** Text at the start of what is hashed to prove a withdrawal to the user service. No default for real users. */
  withdrawalPrefix: import.meta.env.VITE_WITHDRAWAL_PREFIX || trialOnly('demo-'),
  /** Server path that reports a paid inspection to its agency. No default for real users. */
  inspectionPath: import.meta.env.VITE_INSPECTION_PATH || trialOnly('Cartrial/settle'),
  /** Test login without an SMS, for the checks of app stores. No default. */
  testTel: import.meta.env.VITE_TEST_TEL,
  testCode: import.meta.env.VITE_TEST_CODE,
  /** The one password that is sent unhashed, for an old account. No default. */
  plainPassword: import.meta.env.VITE_PLAIN_PASSWORD,
  /** Product whose buyers choose a shop that serves them. */
  storeGoods: import.meta.env.VITE_STORE_GOODS || '659z2301i24z70i01vo58du9zura32de',
  /** The company's dashcam in the mall, by its guid. */
  dashcamGoods: import.meta.env.VITE_DASHCAM_GOODS || 'goods-cam',
  /** Company pictures, by URL or name at the picture host; an empty one isn't shown. */
  dataCard: import.meta.env.VITE_DATA_CARD || trialOnly('pic/kelvard-card.png'),
  dashcamIntro: import.meta.env.VITE_DASHCAM_INTRO || trialOnly('pic/vantrel-info.jpg'),
  washActivity: import.meta.env.VITE_WASH_ACTIVITY || trialOnly('pic/activity-298.jpg'),
  memberActivity: import.meta.env.VITE_MEMBER_ACTIVITY || trialOnly('pic/activity-399.jpg'),
  labIntro: import.meta.env.VITE_LAB_INTRO || trialOnly('pic/lab-1.jpg'),
  /** Dates in the rules of the two invitation activities, and for exchanging their rewards. */
  washActivityDates: import.meta.env.VITE_WASH_ACTIVITY_DATES || getActivityDates('2018-09-25 至 2018-10-26 00:00'),
  memberActivityDates: import.meta.env.VITE_MEMBER_ACTIVITY_DATES || getActivityDates('2018-09-25 至 2018-10-25 24:00'),
  rewardDates: import.meta.env.VITE_REWARD_DATES || getActivityDates('10-21 0:00 至 10-31 24:00'),
  /** WeChat's QR code of the mutual-aid plan's customer service. */
  planServiceCode: import.meta.env.VITE_PLAN_SERVICE_CODE || trialOnly('/image/srb-service-wechat.svg'),
  /** Web pages, without a scheme: dashcam disclaimer, ETC application and guide, car condition and plan rules. */
  dashcamTerms: import.meta.env.VITE_DASHCAM_TERMS || trialOnly(`${webHost}/company/vantrel_disclaimer.html`),
  etcApply: import.meta.env.VITE_ETC_APPLY || trialOnly(`${webHost}/company/etc_apply.html`),
  etcGuide: import.meta.env.VITE_ETC_GUIDE || trialOnly(`${webHost}/company/etc_guide.html`),
  carCondition: import.meta.env.VITE_CAR_CONDITION || trialOnly(`${webHost}/condition.html`),
  planRules: import.meta.env.VITE_PLAN_RULES || trialOnly(`${webHost}/company/srb_rules.html`),
  /** Company website's host, without a scheme; empty if there is none. */
  webHost,
  /** Host of the web pages that users share, perhaps with a scheme. */
  shareHost,
  /** Web page that invited friends open, without a scheme. */
  invitePage: import.meta.env.VITE_INVITE_PAGE || trialOnly(shareHost) || `${location.host}/`,
};

/** Full URL of a web page given without its scheme; paths stay on this host. */
export function addUrlScheme(url: string) {
  if (/^(https?:\/\/|\/)/i.test(url)) return url;
  const ownHost = url.startsWith(`${location.host}/`);
  return `${ownHost ? location.protocol : import.meta.env.VITE_WEB_SCHEME || 'https:'}//${url}`;
}
