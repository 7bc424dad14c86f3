import { showAlert, showToast } from '@/engine/dialogs';
import { scanCode } from '@/engine/modules/scanner';
import { usePage } from '@/engine/page';
import { useSending } from '@/widget/script/sending';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';
import type { ChargePartnerLink } from './requests';

interface Answer { status: number; msg?: string; data?: ChargePartnerLink }

/** The partner's pages, which open under the header of the page that calls this and stay until its window closes. */
export function useChargingPartner(headerH: number) {
  const page = usePage();

  /** The host carries the page, since the partner learns from the User-Agent who opens it. */
  function openLink({ url, seq = '' }: ChargePartnerLink, name = 'page1') {
    if (url) page.openFrame({ name, url: `/charging/?${new URLSearchParams({ url, seq })}`, rect: { top: headerH } });
  }
  function openAnswer(reply: Answer | undefined, failure: string) {
    if (reply?.data?.url) openLink(reply.data);
    else if (reply) showToast(reply.status !== 200 && reply.msg || failure);
  }
  const askToLogIn = () => showAlert('暂未登陆,请登录', '提示');

  async function startCharge(qrCode: string) {
    const reply = await _getApi('', 'Cdianapi/getStartChargeUrl', { user_guid: userGuid(), qrCode }, 'YES');
    openAnswer(reply, '扫码失败');
    return reply;
  }
  const { send: scan } = useSending(async () => {
    const qrCode = await scanCode();
    if (!qrCode) return;
    if (!userGuid()) return askToLogIn();
    await startCharge(qrCode);
  });
  const { send: openCentre } = useSending(async () => {
    if (!userGuid()) return askToLogIn();
    openAnswer(await _getApi('', 'Cdianapi/getUserCenterUrl', { user_guid: userGuid() }, 'YES'), '暂时无法打开');
  });
  return { openLink, askToLogIn, startCharge, scan, openCentre };
}
