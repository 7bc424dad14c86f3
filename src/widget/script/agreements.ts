import { openWin } from '@/engine/windows';
import { settings } from './settings';

/** The agreements on the company's website, without a scheme. */
export const userAgreementUrl = `${settings.webHost}/web/html/Common/userContract.html`;
export const privacyPolicyUrl = `${settings.webHost}/weixin/activity/privacy-protocol.html`;

export const openPrivacyPolicy = () =>
  openWin({ name: 'private', page: 'win-private', param: { title: 'Mirelo养车隐私协议', url: privacyPolicyUrl } });
