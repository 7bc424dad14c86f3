import { askConfirm, showAlert, showToast } from '@/engine/dialogs';
import { scanCode } from '@/engine/modules/scanner';
import { usePage } from '@/engine/page';
import { useSending } from '@/widget/script/sending';
import { _getApi, NO_NETWORK } from '@/widget/script/url';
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

  /** Offers the way to a charge that still runs. Settles with whether there is one. */
  async function remindOfCharge() {
    const reply = await _getApi('', 'Cdianapi/getUnfinishedOrderUrl', { user_guid: userGuid() }, 'NO', { offline: 'YES' });
    const link = reply?.data;
    if (link?.url && await askConfirm('有未完成的订单，请点击查看', { title: '订单提示' }) === 0) openLink(link, 'unfinished');
    return Boolean(link?.url);
  }
  /** Settles with whether the charge runs, and with nothing when no answer has come. */
  async function startCharge(qrCode: string) {
    const reply = await _getApi('', 'Cdianapi/getStartChargeUrl', { user_guid: userGuid(), qrCode }, 'YES', { offline: 'YES', changes: ['Cdianapi/getUnfinishedOrderUrl'] });
    if (reply) {
      openAnswer(reply, '扫码失败');
      return Boolean(reply.data?.url);
    }
    // Without an answer it may run all the same.
    return await remindOfCharge() || undefined;
  }
  const { send: scan } = useSending(async () => {
    const qrCode = await scanCode();
    if (!qrCode) return;
    if (!userGuid()) return askToLogIn();
    if (await startCharge(qrCode) === undefined) showToast(NO_NETWORK);
  });
  const { send: openCentre } = useSending(async () => {
    if (!userGuid()) return askToLogIn();
    openAnswer(await _getApi('', 'Cdianapi/getUserCenterUrl', { user_guid: userGuid() }, 'YES'), '暂时无法打开');
  });
  return { askToLogIn, remindOfCharge, startCharge, scan, openCentre };
}
