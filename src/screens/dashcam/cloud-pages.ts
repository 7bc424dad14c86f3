import { reactive } from 'vue';

interface CloudRow {
  request_id: string;
}

/**
 * Loads a cloud list page by page while rows are deleted: the offset counts only the remaining rows, and no row comes
 * twice. A page without a row to show is skipped.
 */
export function useCloudPages<Row extends CloudRow>(
  fetchRows: (offset: number) => Promise<Row[] | undefined>,
  isShown: (row: Row) => boolean = () => true,
) {
  /** Ids of the rows on each page. */
  const pageIds = reactive<string[][]>([]);
  const deletedIds = reactive(new Set<string>());
  const withoutDeleted = (ids: Iterable<string>) => [...ids].filter(id => !deletedIds.has(id));
  return {
    async loadPage(pageNumber: number) {
      const knownIds = new Set(pageIds.slice(0, pageNumber - 1).flat());
      const newIds: string[] = [];
      let offset = withoutDeleted(knownIds).length;
      let rows: Row[] | undefined;
      let newRows: Row[];
      do {
        rows = await fetchRows(offset);
        if (!rows) return undefined;
        offset += rows.length;
        newRows = rows.filter(({ request_id }) => !knownIds.has(request_id));
        for (const { request_id } of newRows) {
          knownIds.add(request_id);
          newIds.push(request_id);
        }
      } while (rows.length && !newRows.some(isShown));
      pageIds[pageNumber - 1] = newIds;
      // The list ends here.
      if (!rows.length) pageIds.length = pageNumber;
      return newRows.filter(isShown);
    },
    markDeleted(ids: string[]) {
      for (const id of ids) deletedIds.add(id);
    },
    isDeleted: (id: string) => deletedIds.has(id),
    /** Remaining ids, in order. */
    getIds: () => withoutDeleted(pageIds.flat()),
  };
}
