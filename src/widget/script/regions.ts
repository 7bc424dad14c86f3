import { request } from '@/engine/http';

export interface Region {
  code: string;
  name: string;
}

/** Placeholder cities of municipalities such as 北京市: show the province's name instead. */
const PLACEHOLDER_CITIES = ['市辖区', '县'];
export const isMunicipalityPlaceholder = ({ name }: { name: string }) => PLACEHOLDER_CITIES.includes(name);
/** Names of the chosen regions; for 市辖区 or 县 the province's name. */
export const toRegionNames = (regions: Region[]) =>
  regions.map((region, level) => (level === 1 && isMunicipalityPlaceholder(region) ? regions[0]!.name : region.name));

/** Regions directly below this code; `1` gives the provinces. Empty if the request fails. */
export async function loadRegions(code: string) {
  const { reply } = await request<Region[]>({ url: `/regions/${code}.json`, method: 'GET', isCacheable: true });
  return reply ?? [];
}
