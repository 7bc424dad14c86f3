import { store } from '@/engine/store';
import type { WinOrName } from '@/engine/windows';
import { getSharedPageUrl, openShareSheet } from '@/widget/script/share';
import type { GoodsInfo } from './requests';

const MIN_EARNING_LEVEL = 5;

/** Shares goods by a link that contains the user's share code. */
export function shareGoods(win: WinOrName, info: GoodsInfo) {
  const {
    pro_guid,
    pro_name: title,
    pro_small_img: imgpath,
    sell_point: content,
    pro_share_img,
    share_img,
    is_kai,
    user_type,
    fen_pv,
  } = info;
  const hasPoster = Boolean(pro_share_img) || is_kai === 'YES';
  openShareSheet(win, {
    shareUrl: getSharedPageUrl(`/weixin/mirelowx/newGoods.php?p=${pro_guid}&s=${store.get('shareCode') ?? ''}`),
    shareInfo: { ...info, title, imgpath, content },
    type: hasPoster ? 'SHOP_SHARE' : 'WEB_SHARE',
    shareImg: hasPoster ? pro_share_img || share_img : '',
    shareTitle: hasPoster && Number(user_type) >= MIN_EARNING_LEVEL ? `赚${fen_pv}元` : '分享至',
  });
}
