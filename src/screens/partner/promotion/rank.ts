import { usePage } from '@/engine/page';
import type { OrderReply } from '@/widget/script/pay';
import { useReply } from '@/widget/script/reply';
import { _getApi, type UserApiReply } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';

/** Prices of the partner ranks, and the wallet's balance. Read again after a payment. */
export function useRankPrices() {
  const prices = useReply(() => _getApi('My/zova', { userGuid: userGuid() }, { loader: false }));
  usePage().listen('PAYOK', prices.load);
  return prices;
}

/** Converts an order for `checkout`; keeps refusals. */
export function toOrderReply(
  goodsName: string,
  reply?: UserApiReply<'Partner/addPartner' | 'Partner/addYsz'>,
): OrderReply | undefined {
  if (reply?.status !== 200) return reply;
  return {
    status: 200,
    orderNum: reply.order_num,
    payMoney: reply.money,
    goodsName,
    orderTime: reply.add_time,
    grow: reply.grow,
    bam: reply.bam,
    shareBam: reply.share_bam,
    shareGrown: reply.share_grow,
  };
}
