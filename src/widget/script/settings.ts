import { usersAreReal } from '@/engine/phone';

/** Real users are told nothing that was made up. */
export const example = (text: string) => usersAreReal ? '' : text;

const webHost = import.meta.env.VITE_WEB_HOST || `${location.host}/web`;

/** What a build can be told from outside; `.env.example` explains each. Empty ones count as missing. No secret stands here: those stay in the host. */
export const settings = {
  servicePhone: import.meta.env.VITE_SERVICE_PHONE || example('400-8816-968'),
  /** Sends help to a car that has broken down. */
  rescuePhone: import.meta.env.VITE_RESCUE_PHONE || example('400-8816-968'),
  /** The account of the mini program for maintenance. */
  careProgram: import.meta.env.VITE_CARE_PROGRAM || 'gh_mirelo_care',
  /** The account of the mini program for car washes. */
  washProgram: import.meta.env.VITE_WASH_PROGRAM || 'gh_mirelo_wash',
  /** The account of the mini program that new users are invited to. */
  inviteProgram: import.meta.env.VITE_INVITE_PROGRAM || import.meta.env.VITE_WASH_PROGRAM || 'gh_mirelo_wash',
  /** The member package for car washes, by its guid, and the web page with its film. */
  washPackage: import.meta.env.VITE_WASH_PACKAGE || '7e06dec4ff0a179c5ed535d9e980dce2',
  packageFilm: import.meta.env.VITE_PACKAGE_FILM || `${location.host}/web/company/washFilm.html`,
  /** What partners agree to when they join, as a web page. */
  techContract: import.meta.env.VITE_TECH_CONTRACT || `${location.host}/web/company/techContract.html`,
  /** The model of the device that reports how a car is used, as insurance orders name it. */
  deviceModel: import.meta.env.VITE_DEVICE_MODEL || 'KELVARD-1',
  /** Members without an invitation code invite with this one. */
  inviteCode: import.meta.env.VITE_INVITE_CODE || '5268753',
  /** Begins the digest by which the user service knows a withdrawal of this app. */
  withdrawalPrefix: import.meta.env.VITE_WITHDRAWAL_PREFIX || 'demo-',
  /** The path that settles a paid inspection order with its agency. None unless set. */
  inspectionPath: import.meta.env.VITE_INSPECTION_PATH,
  /** Lets whoever checks the app for a store in without an SMS. None unless set. */
  testTel: import.meta.env.VITE_TEST_TEL,
  testCode: import.meta.env.VITE_TEST_CODE,
  /** The one password that an old server keeps as it was typed. None unless set. */
  plainPassword: import.meta.env.VITE_PLAIN_PASSWORD,
  /** The goods of the mall that a store serves: their buyers choose one. */
  storeGoods: import.meta.env.VITE_STORE_GOODS || '659z2301i24z70i01vo58du9zura32de',
  /** The company's dashcam among the goods of the mall. */
  dashcamGoods: import.meta.env.VITE_DASHCAM_GOODS || 'goods-cam',
  /** Pictures of the company's own, by their whole address or their name at the picture host. Without one its place stays empty. */
  dataCard: import.meta.env.VITE_DATA_CARD || example('pic/kelvard-card.png'),
  dashcamIntro: import.meta.env.VITE_DASHCAM_INTRO || example('pic/vantrel-info.jpg'),
  washActivity: import.meta.env.VITE_WASH_ACTIVITY || example('pic/activity-298.jpg'),
  memberActivity: import.meta.env.VITE_MEMBER_ACTIVITY || example('pic/activity-399.jpg'),
  labIntro: import.meta.env.VITE_LAB_INTRO || example('pic/lab-1.jpg'),
  /** Web pages without a scheme: what binding a dashcam means, where to apply for ETC, and how that goes. */
  dashcamTerms: import.meta.env.VITE_DASHCAM_TERMS || `${webHost}/company/vantrel_disclaimer.html`,
  etcApply: import.meta.env.VITE_ETC_APPLY || `${webHost}/company/etc_apply.html`,
  etcGuide: import.meta.env.VITE_ETC_GUIDE || `${webHost}/company/etc_guide.html`,
  /** The company's web pages, without a scheme. */
  webHost,
};

/** The whole address of a web page that a server or a page names without its scheme. A path is one of this host. */
export function webAddress(address: string) {
  if (/^(https?:\/\/|\/)/i.test(address)) return address;
  const ownHost = address.startsWith(`${location.host}/`);
  return `${ownHost ? location.protocol : import.meta.env.VITE_WEB_SCHEME || 'https:'}//${address}`;
}
