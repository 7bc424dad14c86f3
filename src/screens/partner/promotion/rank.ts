import { usePage } from '@/engine/page';
import { useAnswer } from '@/widget/script/answer';
import type { MadeOrder } from '@/widget/script/pay';
import { _getApi, type UserApiReply } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';

/** What the ranks of the programme cost, and what the wallet holds: a recharge counts at once. */
export function useRankPrices() {
  const answer = useAnswer(() => _getApi('', 'My/zova', { userGuid: userGuid() }, 'NO'));
  usePage().listen('PAYOK', answer.load);
  return answer;
}

/** A new order as it is paid, or the server's refusal. */
export const paidAs = (goodsName: string, reply?: UserApiReply<'Partner/addPartner' | 'Partner/addYsz'>): MadeOrder | undefined => reply?.status === 200 ? {
  status: 200, orderNum: reply.order_num, payMoney: reply.money, goodsName, orderTime: reply.add_time,
  grow: reply.grow, bam: reply.bam, shareBam: reply.share_bam, shareGrown: reply.share_grow,
} : reply;
