import { asker, isThere } from '@/engine/asker';
import { showAlert } from '@/engine/dialogs';
import { type Carrying, download, type openAlbum } from '@/engine/files';
import { _vtlj_Api, deviceAddress, type MediaItem, type MediaType, tellDeviceRefusal } from '@/widget/script/dashcam/device';

export const VIDEO = 0, PHOTO = 1;

/** 0 the normal recordings, 1 the emergency ones. */
export type MediaListId = 0 | 1;
/** What the album hands on to its lists. The car is there for a claim. */
export interface MediaListParam { type: MediaListId; token: string; car_id?: string; carNum?: string; car_guid?: string; car_pro?: string }

/** What the user reads of photos and of videos. */
export const words = {
  [PHOTO]: { none: '暂无照片', choose: '请点选中照片进行操作', saved: '已存入相册', deleted: '删除照片成功', progress: (done: number) => `已下载${done}个文件` },
  [VIDEO]: { none: '暂无视频', choose: '请点选中视频进行操作', saved: '视频已存入相册', deleted: '删除视频成功', progress: (done: number) => `已下载完成${done}` },
};

const fileAddress = (kind: 'image' | 'thumbnail' | 'video', id: MediaItem['id']) => deviceAddress(`/file/${kind}?id=${encodeURIComponent(id)}`);
export const photoAddress = (id: MediaItem['id']) => fileAddress('image', id);
export const videoAddress = (id: MediaItem['id']) => fileAddress('video', id);
export const thumbnailAddress = (id: MediaItem['id']) => fileAddress('thumbnail', id);

/** Brings a photo or video from the dashcam into the phone's album. False when it did not come whole. */
export async function saveToPhone(album: ReturnType<typeof openAlbum>, type: MediaType, id: MediaItem['id'], how: Carrying) {
  const name = `${Date.now()}${type === PHOTO ? '.jpg' : '.mp4'}`;
  const file = await download(type === PHOTO ? photoAddress(id) : videoAddress(id), how);
  if (file) album.put(file, name);
  return Boolean(file);
}

/** True when the dashcam has deleted them. When its answer is missing, its lists tell. */
export async function deleteMedia(token: string, type: MediaType, ids: MediaItem['id'][]) {
  const [id, ...more] = ids.map(String);
  const how = { changes: ['glmedia'], offline: 'YES' } as const;
  const { error_code } = await (more.length
    ? _vtlj_Api('', { act: 'bdlmedia', idlist: [id!, ...more], token, type }, 'NO', how)
    : _vtlj_Api('', { act: 'dlmedia', id: id!, token, type }, 'NO', how));
  if (error_code !== undefined) return error_code === 0;
  const lists = await Promise.all(([0, 1] as const).map(list => _vtlj_Api('', { act: 'glmedia', token, type: list }, 'NO', { offline: 'YES' })));
  return lists.every(list => list.error_code === 0 && !list.media?.some(item => Number(item.type) === type && ids.includes(item.id)));
}

/** Of one of the two lists, the newest first. Nothing when the dashcam hasn't told; the user knows why then. */
export async function mediaOf(type: MediaType, { token, type: list }: MediaListParam) {
  const { page } = asker();
  const reply = await _vtlj_Api('', { act: 'glmedia', token, type: list }, 'NO');
  if (reply.error_code === 0) return (reply.media || []).filter(item => (Number(item.type) === PHOTO) === (type === PHOTO)).map(item => ({ ...item, create_time: Number(item.create_time) })).reverse();
  if (isThere(page)) tellDeviceRefusal({ error_msg: reply.error_msg });
  return undefined;
}

export type Half = '上午' | '下午';
export interface Section { day: string; half: Half; items: MediaItem[] }

const NOON = 12;
function placeOf({ create_time }: MediaItem): Pick<Section, 'day' | 'half'> {
  if (!create_time) return { day: '时间未知', half: '上午' };
  const time = new Date(create_time);
  return { day: `${time.getFullYear()}年${time.getMonth() + 1}月${time.getDate()}日`, half: time.getHours() < NOON ? '上午' : '下午' };
}

/** Puts further items under the days and halves that show already, and makes new sections for the others: day by day, the halves in this order. */
export function addToSections(sections: Section[], items: MediaItem[], halves: Half[]) {
  const result = sections.map(section => ({ ...section, items: [...section.items] }));
  const placed = items.map(item => ({ item, ...placeOf(item) }));
  for (const day of new Set(placed.map(one => one.day))) for (const half of halves) {
    const added = placed.filter(one => one.day === day && one.half === half).map(({ item }) => item);
    if (!added.length) continue;
    const shown = result.find(section => section.day === day && section.half === half);
    if (shown) shown.items.push(...added); else result.push({ day, half, items: added });
  }
  return result;
}

/** Takes items out. The headings stay where they are. */
export const onlyThose = (sections: Section[], stays: (item: MediaItem) => boolean) => sections.map(section => ({ ...section, items: section.items.filter(stays) }));

/** Ends a download of several. What the user has yet to keep speaks for itself. */
export async function endDownload(album: ReturnType<typeof openAlbum>, failed: number) {
  const isSaved = await album.close();
  if (failed) await showAlert(`${isSaved ? '下载完成，' : ''}${failed}个文件下载失败`);
  else if (isSaved) await showAlert('下载完成');
}
