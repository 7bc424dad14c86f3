import { showToast } from '@/engine/dialogs';
import { md5 } from '@/engine/digest';
import { type Scene, shareWebPage } from '@/engine/modules/share-sheet';
import { store } from '@/engine/store';
import { openFrame, type WinOrName } from '@/engine/windows';
import { toAbsoluteUrl } from './server-paths';
import { settings } from './settings';
import { _showToast } from './tk';
import { _getApi } from './url';
import { userGuid } from './user';

/** The server's icons for the ways to share. */
export type ShareIcons = Partial<
  Record<'session' | 'timeline' | 'link' | 'qrcode' | 'matter' | 'save', { img: string; name: string }>
>;

/** Shared product or web page. */
export interface ShareInfo {
  title?: string;
  imgpath?: string;
  content?: string;
  shareIcon?: ShareIcons;
  sources_img?: string[];
  pro_name?: string;
  source_info?: string;
  /** Shown on the product poster. */
  pro_img_path?: string;
  productprice?: string;
  sell_price?: string;
}
export interface ShareSheetData {
  shareUrl: string;
  /** Picture of the product poster. */
  shareImg?: string;
  type: 'WEB_SHARE' | 'PAY_SHARE' | 'SHOP_SHARE';
  shareInfo: ShareInfo;
  shareTitle: string;
}

/**
 * Full URL of a web page that users share; `path` may be a query alone. A company without web pages shares the app, with
 * the same query.
 */
export const getSharedPageUrl = (path: string) =>
  settings.shareHost ? toAbsoluteUrl(settings.shareHost + path) : `${location.origin}/${path.replace(/^[^?]*/, '')}`;

/** Shares a web page to WeChat; true if it was shared. */
export async function shareToWeChat(scene: Scene, title: string, content: string, img: string, url: string) {
  const shared = await shareWebPage({
    scene,
    title,
    description: content,
    thumb: img && toAbsoluteUrl(img),
    url: toAbsoluteUrl(url),
  });
  if (shared === false) showToast('建立分享失败');
  return shared;
}

const SECOND_MS = 1000;
const RANDOM_RANGE = 101;
/** Id of one share, for the link and the report to the company. */
export function createShareId() {
  const second = Math.floor(Date.now() / SECOND_MS) * SECOND_MS;
  return md5(`${store.get('shareCode') ?? ''}${second}${Math.floor(Math.random() * RANDOM_RANGE)}`);
}

const TOAST_MS = 3000;
/** Shows a success toast and reports the share; `id` is the shared item's. True if the server accepted it. */
export async function reportShare({
  id,
  title,
  scene,
  guid = createShareId(),
}: {
  id: string;
  title: string;
  scene: Scene;
  guid?: string;
}) {
  showToast('分享成功', 'bottom', TOAST_MS);
  const reply = await _getApi(
    'Agentapp/sharedData',
    { userGuid: userGuid(), shareInfoGuid: id, guid, shareTitle: title, shareType: scene },
    { changes: [] },
  );
  if (reply && reply.status !== 200) _showToast(reply.msg);
  return reply?.status === 200;
}

/** Opens the share menu over a window. */
export const openShareSheet = (win: WinOrName, data: ShareSheetData) =>
  openFrame(win, {
    name: 'shareIconPage',
    page: 'share-icon-page',
    background: 'transparent',
    enter: 'fade',
    param: { data },
  });
