import { isMunicipalityPlaceholder, loadRegions } from '@/widget/script/regions';

/** A region; municipalities have several codes. */
export interface Area {
  name: string;
  codes: string[];
}

const loadAreasBelow = async ({ codes }: Area) =>
  (await Promise.all(codes.map(loadRegions))).flat().map(({ code, name }): Area => ({ name, codes: [code] }));
export const loadProvinces = () => loadAreasBelow({ name: '', codes: ['1'] });
export const loadDistricts = loadAreasBelow;

/** 北京市 etc. count as one city. */
export async function loadCities(province: Area) {
  const cities = await loadAreasBelow(province);
  const nameless = cities.filter(isMunicipalityPlaceholder);
  const named = cities.filter(city => !nameless.includes(city));
  return nameless.length ? [{ name: province.name, codes: nameless.flatMap(({ codes }) => codes) }, ...named] : named;
}
