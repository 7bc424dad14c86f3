import { reactive } from 'vue';

interface CloudRow { request_id: string }

/** Whether the cloud's list has none of these ids any more; `false` without an answer. */
export async function checkDeleted(ids: string[], fetchRows: (offset: number) => Promise<CloudRow[] | undefined>) {
  for (let offset = 0; ;) {
    const rows = await fetchRows(offset);
    if (!rows?.length) return Boolean(rows);
    if (rows.some(({ request_id }) => ids.includes(request_id))) return false;
    offset += rows.length;
  }
}

/** Loads a cloud list page by page while rows are deleted: the offset counts only the remaining rows, and no row comes twice. */
export function useCloudPages<Row extends CloudRow>(fetchRows: (offset: number) => Promise<Row[] | undefined>, isShown: (row: Row) => boolean = () => true) {
  /** Ids of the rows on each page. */
  const pageIds = reactive<string[][]>([]);
  const deletedIds = reactive(new Set<string>());
  const withoutDeleted = (ids: Iterable<string>) => [...ids].filter(id => !deletedIds.has(id));
  return {
    async loadPage(pageNumber: number) {
      const knownIds = new Set(pageIds.slice(0, pageNumber - 1).flat());
      const newIds: string[] = [];
      for (let offset = withoutDeleted(knownIds).length; ;) {
        const rows = await fetchRows(offset);
        if (!rows) return undefined;
        offset += rows.length;
        const newRows = rows.filter(({ request_id }) => !knownIds.has(request_id));
        for (const { request_id } of newRows) knownIds.add(request_id);
        newIds.push(...newRows.map(({ request_id }) => request_id));
        if (rows.length && !newRows.some(isShown)) continue;
        pageIds.splice(pageNumber - 1, rows.length ? 1 : Infinity, newIds);
        return newRows.filter(isShown);
      }
    },
    markDeleted(ids: string[]) { for (const id of ids) deletedIds.add(id); },
    isDeleted: (id: string) => deletedIds.has(id),
    /** Remaining ids, in order. */
    getIds: () => withoutDeleted(pageIds.flat()),
  };
}
