import { confirmAndDial } from '@/engine/device';
import { simulateChat } from '@/engine/modules/chat';
import { hasUserLeft } from '@/engine/page-context';
import { usersAreReal } from '@/engine/phone';
import { store } from '@/engine/store';
import { requireOkReply } from './reply';
import { settings } from './settings';
import { toAbsoluteUrl, imgPath } from './server-paths';
import { _isLogin, _showToast } from './tk';
import { _getApi } from './url';

/**
 * Opens a simulated chat with customer service for logged-in users. Where users are real, it offers a phone call
 * instead. `source` is the kind of page, `details` is added to the user's data.
 */
export async function openSupportChat({
  type = 'VIP',
  source = '商品详情',
  details = '',
}: { type?: 'VIP' | 'SCSHOP'; source?: string; details?: string } = {}) {
  if (usersAreReal) return confirmAndDial(settings.servicePhone);
  if (!_isLogin()) return _showToast('请登录获取身份信息');
  const reply = requireOkReply(await _getApi('App/kfList', { type }, { withoutReply: 'alert' }), 'bottom');
  if (!reply || hasUserLeft()) return;
  const stored = (key: string) => store.get(key) ?? '';
  await simulateChat(
    {
      avatar: toAbsoluteUrl(imgPath + stored('userHeader')),
      tel: stored('userTel'),
      name: stored('userName'),
      source,
      comment: `用户标识：${stored('userGuid')}${details}`,
    },
    reply.agentGroup,
  );
}
