import { showToast } from '../dialogs';
import { keepByHand, readFile } from '../files';
import { canShare, copy, type Ending, share } from '../hand-over';
import { isIos, onPhone, phone } from '../phone';
import { visitPartner } from './partner';

/** A chat, or the moments that all friends see. */
export type Scene = 'session' | 'timeline';
const places: Record<Scene, string> = { session: '发送给朋友', timeline: '分享到朋友圈' };

/** At a desk the person decides how it ends. */
const playWeChat = async (scene: Scene, what: string): Promise<Ending> =>
  phone.wechat && visitPartner('微信', `${places[scene]}\n${what}`, { 分享成功: true, 分享失败: false, 取消: false });

/** Where the browser can't share, as WeChat's own can't, the user pastes it. From an iPhone's share sheet WeChat takes no text without an address. */
async function shareOrCopy(shared: ShareData, copied: string, name: string): Promise<Ending> {
  const ending = 'share' in navigator && !(isIos && !shared.url) && await share(shared, `${name}已准备好`);
  if (ending !== false) return ending;
  const isCopied = await copy(copied, `${name}已准备好`);
  if (isCopied) showToast(`${name}已复制，粘贴给好友即可分享`, 'middle');
  return isCopied === false ? false : undefined;
}

async function givePictures(text: string, pictures: string[]): Promise<Ending> {
  const contents = await Promise.all(pictures.map(readFile));
  const files = contents.map((content, i) => new File([content], `${i + 1}.${content.type.split('/')[1]?.replace(/\W.*/, '') ?? 'jpg'}`, { type: content.type }));
  const ending = canShare(files) && await share({ text, files }, '图片已准备好');
  if (ending === false) await keepByHand(files);
  return ending || undefined;
}

export const shareWebPage = async ({ scene, title, description, url }: { scene: Scene; title: string; description: string; thumb: string; url: string }) =>
  onPhone ? shareOrCopy({ title, text: description, url }, url, '链接') : playWeChat(scene, [title, description, url].join('\n'));
export const sharePictures = async ({ scene, description = '', pictures }: { scene: Scene; description?: string; pictures: string[] }) =>
  onPhone ? givePictures(description, pictures) : playWeChat(scene, [`${pictures.length}张图片`, description].join('\n'));
export const shareText = async ({ scene, text }: { scene: Scene; text: string }) =>
  onPhone ? shareOrCopy({ text }, text, '文案') : playWeChat(scene, text);
/** A card that opens a mini program; where there are none, its title and the web page instead. */
export const shareMiniProgram = async ({ title, path, url }: { title: string; description: string; thumb: string; userName: string; path: string; url: string }) =>
  onPhone ? shareOrCopy({ title, text: title, url }, `${title}\n${url}`, '链接') : playWeChat('session', ['小程序', title, path].join('\n'));

/** Hands pictures to the system's share sheet. */
export const shareFiles = async (text: string, pictures: string[]): Promise<Ending> =>
  onPhone ? givePictures(text, pictures) : visitPartner('系统分享', `${text}\n${pictures.length}张图片`, { 分享成功: true, 取消: undefined });
