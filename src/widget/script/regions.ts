import { request } from '@/engine/http';

export interface Region { code: string; name: string }

/** The regions right below the one with this code: `1` gives the provinces. Without a table the list is empty. */
export async function regionsBelow(code: string) {
  const { reply } = await request<Region[]>({ url: `/regions/${code}.json`, method: 'GET', keep: true });
  return reply ?? [];
}
