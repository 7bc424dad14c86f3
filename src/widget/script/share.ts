import { showToast } from '@/engine/dialogs';
import { type Scene, shareWebPage } from '@/engine/modules/wechat';
import { openFrame, type Which } from '@/engine/windows';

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
}
export interface ShareSheetData {
  shareUrl: string;
  /** The picture of the goods poster. */
  shareImg?: string;
  type: 'WEB_SHARE' | 'PAY_SHARE' | 'SHOP_SHARE';
  shareInfo: ShareInfo;
  shareTitle: string;
}

/** Shares a web page to WeChat. Settles with whether that worked. */
export async function wxShareStart(scene: Scene, title: string, content: string, img: string, url: string) {
  const shared = await shareWebPage({ scene, title, description: content, thumb: img, url });
  if (!shared) showToast('建立分享失败');
  return shared;
}

/** Slides the ways to share over a window. */
export const openShareSheet = (win: Which, data: ShareSheetData) =>
  openFrame(win, { name: 'shareIconPage', page: 'share-icon-page', background: 'transparent', enter: 'fade', param: { data } });
