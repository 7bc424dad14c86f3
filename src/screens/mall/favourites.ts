import type { CollectionType } from '@/widget/requests';
import { recoverLostReply } from '@/widget/script/reply';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';

interface FavouriteState {
  /** Path whose reply says whether it is a favourite. */
  detailPath: 'Shop/proDetail' | 'Yangc/lifeBusinessDetail' | 'Yangc/businessDetail';
  isFavourite: () => boolean;
  load: () => Promise<unknown>;
}

/**
 * Adds goods or a merchant to the user's favourites, or removes them. If the reply is lost, `load` and `isFavourite`
 * tell whether it worked.
 */
export async function changeFavourite(
  item: { proGuid: string; type: CollectionType; acid?: string },
  { detailPath, isFavourite, load }: FavouriteState,
) {
  const wasFavourite = isFavourite();
  const reply = await _getApi(
    'Shop/addCollection',
    { userGuid: userGuid(), ...item },
    { withoutReply: 'silent', changes: [detailPath, 'My/collectionListInfo'] },
  );
  return recoverLostReply(reply, wasFavourite ? '取消收藏' : '收藏成功', async () => {
    await load();
    return isFavourite() !== wasFavourite;
  });
}
