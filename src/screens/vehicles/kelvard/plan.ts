import { askConfirm, type Toast } from '@/engine/dialogs';
import { _errAlert, _showToast } from '@/widget/script/tk';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';
import { openInWin } from '@/widget/script/win';
import type { PlanData } from './requests';

/** Asks what a further year of the device costs, and lets it be paid. The way back leads to the window that asked. */
export async function renewPlan(obd: string, winName?: string) {
  const reply = await _getApi('', 'Obd/payMoney', { userGuid: userGuid(), obd, type: 'LLCZ' }, '页面加载中');
  if (!reply) return;
  if (reply.status !== 200) return _errAlert('TOAST', reply.msg || '参数有误');
  const data: PlanData = { obd, flowMoney: reply.price, walletMoney: reply.mJin, type: reply.type, winName };
  openInWin({ name: 'flowRecharge', page: 'flow-recharge', title: 'MireloKelvard流量支付', data });
}

/** Runs what needs a device that works. NO: none was bought, YES: it isn't bound yet; a toast tells that, at `place`. */
export async function withDevice({ obd, isRenew }: { obd: string; isRenew?: string }, open: () => unknown, winName?: string, place?: Toast['place']) {
  if (obd === 'NO') _showToast('您还未购买Kelvard,请前往商城购买', place);
  else if (obd === 'YES') _showToast('您还未绑定Kelvard,请前往服务绑定', place);
  else if (isRenew !== 'YES') open();
  else if (await askConfirm('您的Kelvard使用期限到期,是否充值续费？', { title: 'Kelvard到期提醒', buttons: ['确认', '取消'] }) === 0) await renewPlan(obd, winName);
}
