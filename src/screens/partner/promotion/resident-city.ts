import { shallowRef } from 'vue';
import { usePickers } from '@/widget/script/pickers';

interface ResidentCity {
  cityName: string;
  cityCode: string;
}

/** The partner's home city (常驻城市). `undefined` until chosen on this page. */
export function useResidentCityChoice() {
  const city = shallowRef<ResidentCity>();
  const { pickCity } = usePickers();
  async function chooseCity() {
    const chosen = await pickCity();
    if (chosen) city.value = { cityName: chosen.name, cityCode: chosen.code };
  }
  return { city, chooseCity };
}
