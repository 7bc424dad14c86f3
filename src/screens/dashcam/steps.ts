interface Known { request_id: string }

/**
 * Reads a list of the cloud step by step for a `PagedList`, while rows leave it on the way: each step begins after those that remain.
 * What is listed already doesn't come twice.
 */
export function useSteps<Row extends Known>(ask: (offset: number) => Promise<Row[] | undefined>, shows: (row: Row) => boolean = () => true) {
  const known = new Set<string>(), gone = new Set<string>();
  return {
    async next(step: number) {
      if (step === 1) {
        known.clear();
        gone.clear();
      }
      for (let offset = known.size - gone.size; ;) {
        const rows = await ask(offset);
        if (!rows?.length) return rows;
        offset += rows.length;
        const fresh = rows.filter(row => !known.has(row.request_id));
        for (const { request_id } of fresh) known.add(request_id);
        if (fresh.some(shows)) return fresh.filter(shows);
      }
    },
    /** These are no longer in the cloud's list. */
    leave(ids: string[]) { for (const id of ids) if (known.has(id)) gone.add(id); },
  };
}
