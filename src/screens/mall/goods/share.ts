import { store } from '@/engine/store';
import type { Which } from '@/engine/windows';
import { fullAddress } from '@/widget/script/addresses';
import { settings } from '@/widget/script/settings';
import { openShareSheet } from '@/widget/script/share';
import type { GoodsInfo } from './requests';

const MEMBER = 5;

/** Lets the user share goods. The link tells the company who has shared them. */
export function shareGoods(win: Which, info: GoodsInfo) {
  const { pro_guid, pro_name: title, pro_small_img: imgpath, sell_point: content, pro_share_img, share_img, is_kai, user_type, fen_pv } = info;
  const hasPoster = Boolean(pro_share_img) || is_kai === 'YES';
  openShareSheet(win, {
    shareUrl: fullAddress(`${settings.webHost}/weixin/mirelowx/newGoods.php?p=${pro_guid}&s=${store.get('shareCode') ?? ''}`),
    shareInfo: { ...info, title, imgpath, content },
    type: hasPoster ? 'SHOP_SHARE' : 'WEB_SHARE',
    shareImg: hasPoster ? pro_share_img || share_img : '',
    shareTitle: hasPoster && Number(user_type) >= MEMBER ? `赚${fen_pv}元` : '分享至',
  });
}
