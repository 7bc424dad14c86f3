import { shallowRef } from 'vue';
import { usePickers } from '@/widget/script/pickers';

export interface ResidentCity { cityName: string; cityCode: string }

/** The city where a partner lives and works, once one was chosen on this page. */
export function useResidentCity() {
  const city = shallowRef<ResidentCity>();
  const { _dataChooseCity } = usePickers();
  async function choose() {
    const chosen = await _dataChooseCity();
    if (chosen) city.value = { cityName: chosen.name, cityCode: chosen.code };
  }
  return { city, choose };
}
