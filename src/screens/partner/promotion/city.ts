import { shallowRef } from 'vue';
import { usePage } from '@/engine/page';
import { closeWin } from '@/engine/windows';
import { openInWin } from '@/widget/script/win';

export interface ResidentCity { cityName: string; cityCode: string }
const PICKER = 'chooseCity';

/** The city where a partner lives and works, once one was chosen on this page. */
export function useResidentCity() {
  const page = usePage();
  const city = shallowRef<ResidentCity>();
  page.answer('_callbackChooseCity', (cityName: string, cityCode: string) => {
    closeWin(PICKER);
    city.value = { cityName, cityCode };
  });
  const choose = () => openInWin({ name: PICKER, page: 'public/bx-all-city', title: '选择城市', data: { winName: page.winName, frameName: page.frameName } });
  return { city, choose };
}
