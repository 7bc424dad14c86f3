import { regionsBelow } from '@/widget/script/regions';

/** A region with the codes that it has in the table. */
export interface Area { name: string; codes: string[] }

const below = async ({ codes }: Area) => (await Promise.all(codes.map(regionsBelow))).flat().map(({ code, name }): Area => ({ name, codes: [code] }));
export const provinces = () => below({ name: '', codes: ['1'] });
export const districtsOf = below;

/** The table divides a municipality into 市辖区 and 县; for everybody else it is one city with the province's name. */
const NAMELESS = ['市辖区', '县'];
export async function citiesOf(province: Area) {
  const cities = await below(province);
  const nameless = cities.filter(({ name }) => NAMELESS.includes(name));
  const named = cities.filter(city => !nameless.includes(city));
  return nameless.length ? [{ name: province.name, codes: nameless.flatMap(({ codes }) => codes) }, ...named] : named;
}
