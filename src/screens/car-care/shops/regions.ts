import { isNameless, regionsBelow } from '@/widget/script/regions';

/** A region with the codes that it has in the table. */
export interface Area { name: string; codes: string[] }

const below = async ({ codes }: Area) => (await Promise.all(codes.map(regionsBelow))).flat().map(({ code, name }): Area => ({ name, codes: [code] }));
export const provinces = () => below({ name: '', codes: ['1'] });
export const districtsOf = below;

/** A municipality is one city. */
export async function citiesOf(province: Area) {
  const cities = await below(province);
  const nameless = cities.filter(isNameless);
  const named = cities.filter(city => !nameless.includes(city));
  return nameless.length ? [{ name: province.name, codes: nameless.flatMap(({ codes }) => codes) }, ...named] : named;
}
