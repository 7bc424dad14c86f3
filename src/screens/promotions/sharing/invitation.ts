import { ref } from 'vue';
import { showToast } from '@/engine/dialogs';
import { shareMiniProgram, sharePictures } from '@/engine/modules/share-sheet';
import { store } from '@/engine/store';
import { fullAddress } from '@/widget/script/addresses';
import { chooseScene } from '@/widget/script/card';
import { useSending } from '@/widget/script/sending';
import { settings } from '@/widget/script/settings';
import { _getWashApi, imgPath } from '@/widget/script/url';

const code = () => store.get('shareCode') ?? '';

/** Invites a friend with the card of the mini program, and all friends with a ready-made picture. */
export function useInvitation() {
  /** The code stands in the picture: who has logged in meanwhile needs another. */
  const made = ref({ url: '', code: '' });
  const ask = () => {
    const share_code = code();
    return _getWashApi(({ url }) => { if (url) made.value = { url, code: share_code }; }, 'Service/img2', { share_code }, 'NO');
  };
  void ask();

  const { send: invite } = useSending(async () => {
    const scene = await chooseScene(['分享到微信好友', '分享到朋友圈']);
    if (!scene) return;
    const { url: picture, code: invited } = made.value;
    if (scene === 'timeline' && (!picture || invited !== code())) {
      showToast('请稍后...');
      void ask();
      return;
    }
    const shared = await (scene === 'timeline' ? sharePictures({ scene, pictures: [`data:image/jpeg;base64,${picture}`] }) : shareMiniProgram({
      title: `邀请码:${code()}`, description: '分享内容的描述', thumb: fullAddress(`${imgPath}pic_fx.jpg`), userName: settings.inviteProgram,
      path: `pages/loadingPage/loadingPage?share_code=${code()}`, url: fullAddress(`${settings.webHost}?share_code=${code()}`),
    }));
    if (shared === false) showToast('分享失败');
  });
  return invite;
}
