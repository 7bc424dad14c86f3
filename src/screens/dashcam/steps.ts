import { reactive } from 'vue';

interface Known { request_id: string }

/** Whether the cloud has none of these in its list any more. Without an answer nobody knows. */
export async function areGone(ids: string[], ask: (offset: number) => Promise<Known[] | undefined>) {
  for (let offset = 0; ;) {
    const rows = await ask(offset);
    if (!rows?.length) return Boolean(rows);
    if (rows.some(({ request_id }) => ids.includes(request_id))) return false;
    offset += rows.length;
  }
}

/**
 * Reads a list of the cloud step by step for a `PagedList`, while rows leave it on the way: each step begins after those that remain.
 * What is listed already doesn't come twice.
 */
export function useSteps<Row extends Known>(ask: (offset: number) => Promise<Row[] | undefined>, shows: (row: Row) => boolean = () => true) {
  /** The ids that each step has brought. */
  const steps = reactive<string[][]>([]);
  const gone = reactive(new Set<string>());
  const remaining = (ids: Iterable<string>) => [...ids].filter(id => !gone.has(id));
  return {
    async next(step: number) {
      const known = new Set(steps.slice(0, step - 1).flat());
      const own: string[] = [];
      for (let offset = remaining(known).length; ;) {
        const rows = await ask(offset);
        if (!rows) return undefined;
        offset += rows.length;
        const fresh = rows.filter(({ request_id }) => !known.has(request_id));
        for (const { request_id } of fresh) known.add(request_id);
        own.push(...fresh.map(({ request_id }) => request_id));
        if (rows.length && !fresh.some(shows)) continue;
        steps.splice(step - 1, rows.length ? 1 : Infinity, own);
        return fresh.filter(shows);
      }
    },
    /** These are no longer in the cloud's list. */
    leave(ids: string[]) { for (const id of ids) gone.add(id); },
    isGone: (id: string) => gone.has(id),
    /** What is listed, in its order. */
    ids: () => remaining(steps.flat()),
  };
}
