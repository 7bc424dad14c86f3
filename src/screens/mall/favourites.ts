import type { CollectionType } from '@/widget/requests';
import { recoverLostReply } from '@/widget/script/reply';
import { _getApi, type YesNo } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';

interface FavouriteRequests {
  /** Path whose reply says whether it is a favourite. */
  detailPath: 'Shop/proDetail' | 'Yangc/lifeBusinessDetail' | 'Yangc/businessDetail';
  /** Asks for that reply. */
  fetchItem: () => Promise<{ is_collection: YesNo } | undefined>;
}

/**
 * Adds goods or a merchant to the user's favourites, or removes them. The server only reverses the state, which another
 * phone may have changed, so it is read first.
 */
export async function changeFavourite(
  item: { proGuid: string; type: CollectionType; acid?: string },
  isWanted: boolean,
  { detailPath, fetchItem }: FavouriteRequests,
) {
  const successMessage = isWanted ? '收藏成功' : '取消收藏';
  /** `undefined` without a reply. */
  async function checkDone() {
    const currentItem = await fetchItem();
    return currentItem && (currentItem.is_collection === 'YES') === isWanted;
  }
  const isDone = await checkDone();
  if (isDone === undefined) return undefined;
  if (isDone) return { status: 200 as const, msg: successMessage };
  const reply = await _getApi(
    'Shop/addCollection',
    { userGuid: userGuid(), ...item },
    { withoutReply: 'silent', changes: [detailPath, 'My/collectionListInfo'] },
  );
  return recoverLostReply(reply, successMessage, async () => (await checkDone()) === true);
}
