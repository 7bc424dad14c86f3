import type { PageName } from '@/engine/windows';
import { openInWin } from './win';

/** The page that a picker answers. */
interface Asker { winName: string; frameName: string }

const openPicker = (name: string, page: PageName, title: string) => ({ winName, frameName }: Asker, str = '0') =>
  openInWin({ name, page, title, data: { str, winName, frameName } });

/** Lets a city be chosen. It comes as `_callbackChooseCity(name, code, str)`; the page then closes the window `city`. */
export const _dataChooseCity = openPicker('city', 'public/bx-all-city', '选择城市');

/** Lets an insurer be chosen. It comes as `_callbackChooseBxcom(name, str)`; the page then closes the window `bxcom`. */
export const _dataChooseBxcom = openPicker('bxcom', 'public/bx-all-coms', '选择保险公司');
