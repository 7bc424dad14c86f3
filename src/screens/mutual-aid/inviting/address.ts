import { store } from '@/engine/store';
import { settings } from '@/widget/script/settings';

export const SHARE_PICTURE = '/image/srbfxtb.png';
export const shareTexts = { title: 'Sorbel，大未来', content: '大事故走保险，小擦挂Sorbel' };

const purchasePage = () => `${settings.webHost}/weixin/srb-share-purchase`;
/** Where friends join the plan. The page reads its first `s` as the kind of share and its last as the member's code. */
export function purchaseAddress(share: string) {
  const code = encodeURIComponent(store.get('shareCode') ?? '');
  return `${purchasePage()}?s=1&c=${code}&g=${share}&s=${code}&type=WX`;
}
/** The same for the member with this code, without a share to follow. */
export const memberAddress = (code: string) => `${purchasePage()}?s=1&c=${encodeURIComponent(code)}`;
