import { showToast } from '@/engine/dialogs';
import { md5 } from '@/engine/digest';
import { type Scene, shareWebPage } from '@/engine/modules/share-sheet';
import { store } from '@/engine/store';
import { openFrame, type Which } from '@/engine/windows';
import { fullAddress } from './addresses';
import { _showToast } from './tk';
import { _getApi } from './url';
import { userGuid } from './user';

/** The server's icons for the ways to share. */
export type ShareIconSet = Partial<Record<'session' | 'timeline' | 'link' | 'qrcode' | 'matter' | 'save', { img: string; name: string }>>;

/** What is shared: goods, or a web page. */
export interface ShareInfo {
  title?: string;
  imgpath?: string;
  content?: string;
  shareIcon?: ShareIconSet;
  sources_img?: string[];
  pro_name?: string;
  source_info?: string;
  /** What the poster of goods shows. */
  pro_img_path?: string;
  productprice?: string;
  sell_price?: string;
}
export interface ShareSheetData {
  shareUrl: string;
  /** The picture of the goods poster. */
  shareImg?: string;
  type: 'WEB_SHARE' | 'PAY_SHARE' | 'SHOP_SHARE';
  shareInfo: ShareInfo;
  shareTitle: string;
}

/** Shares a web page to WeChat. Settles with whether it was shared. */
export async function wxShareStart(scene: Scene, title: string, content: string, img: string, url: string) {
  const shared = await shareWebPage({ scene, title, description: content, thumb: img && fullAddress(img), url: fullAddress(url) });
  if (shared === false) showToast('建立分享失败');
  return shared;
}

const SECOND = 1000;
const LUCK = 101;
/** Marks one share, in the link and in what the company hears of it. */
export function shareId() {
  const second = Math.floor(Date.now() / SECOND) * SECOND;
  return md5(`${store.get('shareCode') ?? ''}${second}${Math.floor(Math.random() * LUCK)}`);
}

const TOLD_MS = 3000;
/** Tells the user and the company that something was shared; `id` is the thing's own. Settles with whether the company took it. */
export async function reportShare({ id, title, scene, share = shareId() }: { id: string; title: string; scene: Scene; share?: string }) {
  showToast('分享成功,数据监测已建立!', 'bottom', TOLD_MS);
  const reply = await _getApi('', 'Agentapp/sharedData', { userGuid: userGuid(), shareInfoGuid: id, guid: share, shareTitle: title, shareType: scene }, 'YES');
  if (reply && reply.status !== 200) _showToast(reply.msg);
  return reply?.status === 200;
}

/** Slides the ways to share over a window. */
export const openShareSheet = (win: Which, data: ShareSheetData) =>
  openFrame(win, { name: 'shareIconPage', page: 'share-icon-page', background: 'transparent', enter: 'fade', param: { data } });
