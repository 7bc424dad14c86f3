import { getPageContext } from '@/engine/page-context';
import { store } from '@/engine/store';
import { isPageOpen } from '@/engine/windows';
import { selectConnectedDashcam } from '@/widget/script/dashcam';
import {
  _vtlj_Api,
  isReplyLost,
  toHotspotUrl,
  type MediaItem,
  type MediaType,
  showDeviceRefusal,
} from '@/widget/script/dashcam/hotspot';
import { withLoader } from '@/widget/script/tk';

export const VIDEO = 0;
export const PHOTO = 1;

/** 0 the normal recordings, 1 the emergency ones. */
export type MediaListId = 0 | 1;
/** Parameter of the album's lists. Only a claim needs the car. */
export interface MediaListParam {
  type: MediaListId;
  token: string;
  car_id?: string;
  carNum?: string;
  car_guid?: string;
  car_pro?: string;
}

export const mediaTexts = {
  [PHOTO]: {
    empty: '暂无照片',
    nothingSelected: '请点选中照片进行操作',
    deleted: '删除照片成功',
    progress: (done: number) => `已下载${done}个文件`,
  },
  [VIDEO]: {
    empty: '暂无视频',
    nothingSelected: '请点选中视频进行操作',
    deleted: '删除视频成功',
    progress: (done: number) => `已下载完成${done}`,
  },
};

const getFileUrl = (kind: 'image' | 'thumbnail' | 'video', id: MediaItem['id']) =>
  toHotspotUrl(`/file/${kind}?id=${encodeURIComponent(id)}`);
export const getPhotoUrl = (id: MediaItem['id']) => getFileUrl('image', id);
export const getVideoUrl = (id: MediaItem['id']) => getFileUrl('video', id);
export const getMediaUrl = (type: MediaType, id: MediaItem['id']) =>
  type === PHOTO ? getPhotoUrl(id) : getVideoUrl(id);
export const getThumbnailUrl = (id: MediaItem['id']) => getFileUrl('thumbnail', id);

/** Deletes recordings. If the answer is lost, the dashcam's lists are checked. */
export async function deleteFromDashcam(token: string, type: MediaType, ids: MediaItem['id'][]) {
  const [id, ...more] = ids.map(String);
  const options = { changes: ['glmedia'], withoutReply: 'silent' } as const;
  const reply = await (more.length
    ? _vtlj_Api({ act: 'bdlmedia', idlist: [id!, ...more], token, type }, { loader: false, ...options })
    : _vtlj_Api({ act: 'dlmedia', id: id!, token, type }, { loader: false, ...options }));
  if (!isReplyLost(reply)) return reply.error_code === 0;
  const lists = await Promise.all(
    ([0, 1] as const).map(list =>
      _vtlj_Api({ act: 'glmedia', token, type: list }, { loader: false, withoutReply: 'silent' }),
    ),
  );
  return lists.every(
    list => list.error_code === 0 && !list.media?.some(item => Number(item.type) === type && ids.includes(item.id)),
  );
}

/** Photos or videos of one list, newest first. `undefined` after an error, which the user has seen. */
export async function loadMedia(type: MediaType, { token, type: list }: MediaListParam) {
  const { page } = getPageContext();
  const reply = await _vtlj_Api({ act: 'glmedia', token, type: list }, { loader: false });
  if (reply.error_code === 0)
    return (reply.media || [])
      .filter(item => (Number(item.type) === PHOTO) === (type === PHOTO))
      .map(item => ({ ...item, create_time: Number(item.create_time) }))
      .reverse();
  if (isPageOpen(page)) showDeviceRefusal({ error_msg: reply.error_msg });
  return undefined;
}

/** Loads again. If this dashcam isn't the selected one, looks for it first: the phone may have joined its Wi-Fi meanwhile. */
export async function findDashcamAndLoad(token: string, load: () => Promise<unknown>) {
  if (store.get('imeitoken') !== token) await withLoader(selectConnectedDashcam);
  await load();
}

export type HalfDay = '上午' | '下午';
export interface MediaSection {
  day: string;
  /** Empty if the time is unknown. */
  half: HalfDay | '';
  items: MediaItem[];
}

const NOON = 12;
function getHalfDay({ create_time }: MediaItem): Pick<MediaSection, 'day' | 'half'> {
  if (!create_time) return { day: '时间未知', half: '' };
  const time = new Date(create_time);
  return {
    day: `${time.getFullYear()}年${time.getMonth() + 1}月${time.getDate()}日`,
    half: time.getHours() < NOON ? '上午' : '下午',
  };
}

/**
 * Returns the sections with the items added to their half-days. Missing sections are appended by day, with `halves` in
 * the given order.
 */
export function groupIntoSections(sections: MediaSection[], items: MediaItem[], halves: HalfDay[]) {
  const result = sections.map(section => ({ ...section, items: [...section.items] }));
  const datedItems = items.map(item => ({ item, ...getHalfDay(item) }));
  for (const day of new Set(datedItems.map(entry => entry.day)))
    for (const half of [...halves, ''] as const) {
      const added = datedItems.filter(entry => entry.day === day && entry.half === half).map(({ item }) => item);
      if (!added.length) continue;
      const existingSection = result.find(section => section.day === day && section.half === half);
      if (existingSection) existingSection.items.push(...added);
      else result.push({ day, half, items: added });
    }
  return result;
}

/** Keeps only some items. Sections stay, even if empty. */
export const filterItems = (sections: MediaSection[], isKept: (item: MediaItem) => boolean) =>
  sections.map(section => ({ ...section, items: section.items.filter(isKept) }));
