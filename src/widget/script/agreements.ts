import { phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { openWin } from '@/engine/windows';
import serviceAgreementFile from '../pages/service-agreement.html?url';
import privacyPolicyFile from '../pages/privacy-policy.html?url';
import { settings } from './settings';
import { userGuid } from './user';

/** The agreements on the company's website, without a scheme. Without a website they are the app's own texts. */
export const userAgreementUrl = settings.webHost
  ? `${settings.webHost}/web/html/Common/userContract.html`
  : serviceAgreementFile;
export const privacyPolicyUrl = settings.webHost
  ? `${settings.webHost}/weixin/activity/privacy-protocol.html`
  : privacyPolicyFile;

/** False for guests who haven't accepted the terms yet. A login accepts them, and on iOS nobody is asked. */
export const hasAcceptedTerms = () =>
  phone.systemType === 'ios' || Boolean(userGuid()) || store.get('isagree') !== undefined;

export const openPrivacyPolicy = () =>
  openWin({ name: 'private', page: 'win-private', param: { title: 'Mirelo养车隐私协议', url: privacyPolicyUrl } });
