import { request } from '@/engine/http';

export interface Region { code: string; name: string }

/** The table divides a municipality into these; for everybody else it is one city with the province's name. */
const NAMELESS = ['市辖区', '县'];
export const isNameless = ({ name }: { name: string }) => NAMELESS.includes(name);
/** The names of a province and what was chosen below it, as people write them. */
export const namesOf = (regions: Region[]) => regions.map((region, level) => level === 1 && isNameless(region) ? regions[0]!.name : region.name);

/** The regions right below the one with this code: `1` gives the provinces. Without a table the list is empty. */
export async function regionsBelow(code: string) {
  const { reply } = await request<Region[]>({ url: `/regions/${code}.json`, method: 'GET', keep: true });
  return reply ?? [];
}
