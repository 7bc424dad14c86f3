import { chooseButton } from '../dialogs';
import { showPicturesToSave, readFile } from '../files';
import { isIos, usesRealDevice, phone } from '../phone';
import { canShareFiles, copyToClipboard, type ActionResult, share } from '../tap-actions';
import { simulateApp } from './simulated-app';

/** A WeChat chat, or Moments (朋友圈). */
export type Scene = 'session' | 'timeline';
const sceneLabels: Record<Scene, string> = { session: '发送给朋友', timeline: '分享到朋友圈' };

/** On a desktop the user picks the result. */
const simulateShare = async (scene: Scene, text: string): Promise<ActionResult> =>
  phone.wechat &&
  simulateApp('微信', `${sceneLabels[scene]}\n${text}`, { 分享成功: true, 分享失败: false, 取消: false });

/**
 * Shares, or copies for pasting where that fails, as in WeChat. On iPhones WeChat accepts no shared text without a URL.
 */
async function shareOrCopy(data: ShareData, copyText: string, name: string): Promise<ActionResult> {
  const result = 'share' in navigator && !(isIos && !data.url) && (await share(data, `${name}已准备好`));
  if (result !== false) return result;
  const isCopied = await copyToClipboard(copyText, `${name}已准备好`);
  if (!isCopied) return isCopied;
  // Only the user knows whether the copy was sent.
  const button = await chooseButton(`${name}已复制，粘贴给好友即可分享`, { buttons: ['已分享', '取消'] });
  return button === 0 || undefined;
}

async function sharePictureFiles(text: string, pictures: (Blob | string)[]): Promise<ActionResult> {
  const contents = await Promise.all(pictures.map(readFile));
  const files = contents.map(
    (content, i) =>
      new File([content], `${i + 1}.${content.type.split('/')[1]?.replace(/\W.*/, '') ?? 'jpg'}`, {
        type: content.type,
      }),
  );
  const result = canShareFiles(files) && (await share({ text, files }, '图片已准备好'));
  if (result === false) await showPicturesToSave(files);
  return result || undefined;
}

/**
 * On phones the share sheet asks where to share, so `scene` has no effect there. Only WeChat itself would show `thumb`.
 */
export const shareWebPage = async ({
  scene,
  title,
  description,
  url,
}: {
  scene: Scene;
  title: string;
  description: string;
  thumb: string;
  url: string;
}) =>
  usesRealDevice
    ? shareOrCopy({ title, text: description, url }, url, '链接')
    : simulateShare(scene, [title, description, url].join('\n'));
export const sharePictures = async ({
  scene,
  description = '',
  pictures,
}: {
  scene: Scene;
  description?: string;
  pictures: (Blob | string)[];
}) =>
  usesRealDevice
    ? sharePictureFiles(description, pictures)
    : simulateShare(scene, [`${pictures.length}张图片`, description].join('\n'));
export const shareText = async ({ scene, text }: { scene: Scene; text: string }) =>
  usesRealDevice ? shareOrCopy({ text }, text, '文案') : simulateShare(scene, text);
/** Shares a mini program; on phones only its title and web page, as a browser can't pass on the rest. */
export const shareMiniProgram = async ({
  title,
  userName,
  path,
  url,
}: {
  title: string;
  description: string;
  thumb: string;
  userName: string;
  path: string;
  url: string;
}) =>
  usesRealDevice
    ? shareOrCopy({ title, text: title, url }, `${title}\n${url}`, '链接')
    : simulateShare('session', ['小程序', title, userName, path].join('\n'));

/** Hands pictures to the system's share sheet. */
export const shareThroughSystem = async (text: string, pictures: (Blob | string)[]): Promise<ActionResult> =>
  usesRealDevice
    ? sharePictureFiles(text, pictures)
    : simulateApp('系统分享', `${text}\n${pictures.length}张图片`, { 分享成功: true, 取消: undefined });
