import { store } from '@/engine/store';
import { getSharedPageUrl } from '@/widget/script/share';

export const SHARE_PICTURE = '/image/srbfxtb.png';
export const shareTexts = { title: 'Sorbel，大未来', content: '大事故走保险，小擦挂Sorbel' };

const getPurchaseUrl = () => getSharedPageUrl('/weixin/srb-share-purchase');
/** URL where friends join. `s` comes twice on purpose: the kind of share, then the member's code. */
export function getInviteUrl(shareId: string) {
  const code = encodeURIComponent(store.get('shareCode') ?? '');
  return `${getPurchaseUrl()}?s=1&c=${code}&g=${shareId}&s=${code}&type=WX`;
}
/** URL to join through this member, without the id of a share. */
export const getJoinUrl = (code: string) => `${getPurchaseUrl()}?s=1&c=${encodeURIComponent(code)}`;
