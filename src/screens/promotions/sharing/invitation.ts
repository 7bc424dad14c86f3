import { ref } from 'vue';
import { showToast } from '@/engine/dialogs';
import { shareMiniProgram, sharePictures } from '@/engine/modules/share-sheet';
import { store } from '@/engine/store';
import { hasPartner } from '@/widget/script/partners';
import { toAbsoluteUrl } from '@/widget/script/server-paths';
import { settings } from '@/widget/script/settings';
import { chooseScene } from '@/widget/script/shareable-card';
import { useSubmit } from '@/widget/script/submit';
import { _getWashApi, imgPath } from '@/widget/script/url';

const getShareCode = () => store.get('shareCode') ?? '';

/**
 * Shares the invitation: with a friend as a mini-program card, in Moments (朋友圈) as a picture, which the car-wash service
 * draws. Without this service, both get the card.
 */
export function useInvite() {
  /** The picture contains the user's code: another user needs a new one. */
  const invitationPicture = ref({ url: '', code: '' });
  async function loadPicture() {
    const share_code = getShareCode();
    const reply = await _getWashApi('Service/img2', { share_code }, { loader: false });
    if (reply?.url) invitationPicture.value = { url: reply.url, code: share_code };
    return reply;
  }
  const hasPicture = hasPartner('carwash');
  if (hasPicture) void loadPicture();

  const shareProgram = () =>
    shareMiniProgram({
      title: `邀请码:${getShareCode()}`,
      description: '洗车、保养、车险、加油，一个应用就够了',
      thumb: toAbsoluteUrl(`${imgPath}pic_fx.jpg`),
      userName: settings.inviteProgram,
      path: `pages/loadingPage/loadingPage?share_code=${getShareCode()}`,
      url: toAbsoluteUrl(`${settings.invitePage}?share_code=${getShareCode()}`),
    });
  const { submit: invite } = useSubmit(async () => {
    const scene = await chooseScene('分享到');
    if (!scene) return;
    const { url: picture, code: pictureCode } = invitationPicture.value;
    const sharesPicture = scene === 'timeline' && hasPicture;
    if (sharesPicture && (!picture || pictureCode !== getShareCode())) {
      showToast('请稍后...');
      void loadPicture().then(reply => {
        if (reply && !reply.url) showToast((reply.status !== 200 && reply.msg) || '图片获取失败，请稍后再试');
      });
      return;
    }
    const shared = await (sharesPicture
      ? sharePictures({ scene, pictures: [`data:image/jpeg;base64,${picture}`] })
      : shareProgram());
    if (shared === false) showToast('分享失败');
  });
  return invite;
}
