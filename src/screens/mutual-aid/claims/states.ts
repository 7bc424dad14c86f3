import { wasPaidLately } from '@/widget/script/paid-lately';
import type { SrbClaim } from './requests';

interface State {
  label: string;
  /** Under way, waiting for the member's money, or over. */
  look: 'open' | 'pay' | 'closed';
}
const open = (label: string): State => ({ label, look: 'open' });
const closed = (label: string): State => ({ label, look: 'closed' });

const inLists: Record<SrbClaim['status'], State> = {
  WAIT: open('待审核'), FAIL: open('审核失败'), NO: open('审核成功'), YES: open('待定损'), LOSSWAIT: open('定损待审核'), LOSSFAIL: open('审核成功'),
  LOSSED: { label: '待支付', look: 'pay' }, PAYED: open('已支付'), COMPLETE: open('已维修'), END: closed('已完成'), CANCEL: closed('商家取消'),
};
/** The service may hear of a payment a little later than the member. */
const stateNow = ({ status, guid }: SrbClaim) => status === 'LOSSED' && wasPaidLately('SRBHZ', guid) ? 'PAYED' : status;
export const isToPay = (claim: SrbClaim) => stateNow(claim) === 'LOSSED';

/** How a claim stands in the list of the member's claims. */
export const listState = (claim: SrbClaim): State => inLists[stateNow(claim)] ?? closed('');

const inDetail: Partial<Record<SrbClaim['status'], string>> = { YES: '审核成功', COMPLETE: '待取车', CANCEL: '已取消' };
/** The claim's own page looks at some states from the member's side. */
export const detailState = (claim: SrbClaim) => inDetail[claim.status] ?? listState(claim).label;
