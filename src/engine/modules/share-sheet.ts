import { readFile } from '../files';
import { visitPartner } from './partner';

/** Hands pictures to the system's share sheet, or asks how it ends where the browser has none. */
export async function shareFiles(text: string, pictures: string[]) {
  const files = await Promise.all(pictures.map(async (picture, i) => {
    const content = await readFile(picture);
    return new File([content], `${i + 1}.${content.type.split('/')[1]?.replace(/\W.*/, '') ?? 'jpg'}`, { type: content.type });
  }));
  if (navigator.canShare?.({ files })) return navigator.share({ text, files }).then(() => true, () => false);
  return visitPartner('系统分享', `${text}\n${pictures.length}张图片`, { 分享成功: true, 取消: false });
}
