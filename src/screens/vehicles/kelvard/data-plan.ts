/*
 * Decides whether a vehicle's device can be used and, where it can't, leads the user to buying,
 * binding or renewing it. `runIfDeviceWorks` picks one of four paths from `obd` and `isRenew`.
 * Each offer waits for a dialog and goes on only if its first button, index 0, was chosen. A
 * renewal asks the server for the price first and hands it to the payment window.
 */
import { chooseButton, showToast } from '@/engine/dialogs';
import { openGoods } from '@/widget/script/goods';
import { requireOkReply } from '@/widget/script/reply';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';
import { openInWin } from '@/widget/script/win';
import type { DataPlanPayment } from './requests';

/** Opens the payment for another year of the device's data plan; Back then leads to `winName`. */
export async function openDataPlanRenewal(obd: string, winName: string) {
  const reply = await _getApi('Obd/payMoney', { userGuid: userGuid(), obd, type: 'LLCZ' }, { loader: '页面加载中' });
  if (!reply) return;
  if (reply.status !== 200) return showToast(reply.msg || '参数有误', 'middle');
  const data: DataPlanPayment = { obd, flowMoney: reply.price, walletMoney: reply.mJin, type: reply.type, winName };
  openInWin({ name: 'flowRecharge', page: 'flow-recharge', title: 'MireloKelvard流量支付', data });
}

async function offerRenewal(obd: string, winName: string) {
  const question = '您的Kelvard使用期限到期,是否充值续费？';
  const answer = await chooseButton(question, { title: 'Kelvard到期提醒', buttons: ['确认', '取消'] });
  if (answer === 0) await openDataPlanRenewal(obd, winName);
}

async function offerPurchase() {
  const question = '您还未购买Kelvard，是否前往商城购买？';
  if ((await chooseButton(question, { title: '提示', buttons: ['去购买', '取消'] })) !== 0) return;
  const centre = requireOkReply(await _getApi('Obd/obdCenter', { userGuid: userGuid() }));
  if (centre) openGoods({ pro_guid: centre.pro_guid });
}
export const openKelvardBinding = () =>
  openInWin({ name: 'carObdBind', page: 'car-obd-bind', title: '绑定Kelvard', data: {} });
async function offerBinding() {
  const question = '您还未绑定Kelvard，是否现在绑定？';
  if ((await chooseButton(question, { title: '提示', buttons: ['去绑定', '取消'] })) === 0) openKelvardBinding();
}

/**
 * Calls `action` if the device works, else offers to buy, bind or renew it. `obd` NO: none bought, YES: not bound.
 */
export async function runIfDeviceWorks(
  { obd, isRenew }: { obd: string; isRenew?: string },
  action: () => unknown,
  winName: string,
) {
  // NO and YES are ruled out before `isRenew` counts, because a renewal sends `obd` on as the
  // device to pay for. An accepted offer doesn't go on to `action`: after paying or binding, the
  // user has to start it again.
  if (obd === 'NO') await offerPurchase();
  else if (obd === 'YES') await offerBinding();
  else if (isRenew !== 'YES') action();
  else await offerRenewal(obd, winName);
}
