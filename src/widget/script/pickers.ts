import { watch } from 'vue';
import { showToast } from '@/engine/dialogs';
import { usePage } from '@/engine/page';
import { keepPageContext } from '@/engine/page-context';
import { closeWin, windows } from '@/engine/windows';
import type { AddressRecord } from '../requests';
import type { VehiclePickerType, VehicleRecord } from '../vehicle';
import { withLoader } from './tk';
import { NETWORK_ERROR_TEXT } from './url';
import { openInWin } from './win';

/** Each function opens a picker page and returns the choice, or `undefined` if the user goes back. */
export function usePickers() {
  const page = usePage();
  const caller = { winName: page.winName, frameName: page.frameName };

  /**
   * Waits for the picker to call `callbackName`; gives its arguments, none if the picker closes. After a restart nobody
   * waits any more, so the picker stays closed.
   */
  const waitForChoice = <Values extends unknown[]>(windowName: string, callbackName: string) =>
    new Promise<Values | []>(resolve => {
      const picker = windows.find(open => open.name === windowName);
      if (picker) picker.staysClosed = true;
      const finish = (values: Values | []) => {
        stop();
        resolve(values);
      };
      const stop = watch(
        () => windows.some(open => open.name === windowName),
        isOpen => {
          if (!isOpen) finish([]);
        },
      );
      page.expose(callbackName, (...values: Values) => {
        finish(values);
        closeWin(windowName);
      });
    });

  return {
    async pickAddress(title = '选择地址') {
      openInWin({
        name: 'addrList',
        page: 'public/addr-list',
        title,
        data: { winName: page.winName, frmName: page.frameName, type: 'WHOLE' },
      });
      const [address] = await waitForChoice<[AddressRecord]>('addrList', 'setAddr');
      return address;
    },
    /** `type` decides whether the car must be authenticated. */
    async pickCar(type: VehiclePickerType, title: string, name = 'chooseCar') {
      openInWin({ name, page: 'public/pb-choose', title, data: { type, ...caller } });
      const [car] = await waitForChoice<[VehicleRecord]>(name, '_chooseCar');
      return car;
    },
    async pickCity(title = '选择城市', name = 'chooseCity') {
      openInWin({ name, page: 'public/bx-all-city', title, data: caller });
      const [city, code = ''] = await waitForChoice<[string, string]>(name, '_callbackChooseCity');
      // Servers may send the code as a number.
      return city === undefined ? undefined : { name: city, code: String(code) };
    },
    /** `id` comes only from the newer picker, and not always. */
    async pickInsurer(page: 'public/bx-all-coms' | 'public/bx-all-coms_new' = 'public/bx-all-coms') {
      openInWin({ name: 'bxcom', page, title: '选择保险公司', data: caller });
      const [insurer, , id = ''] = await waitForChoice<[string, string, string?]>('bxcom', '_callbackChooseBxcom');
      return insurer === undefined ? undefined : { name: insurer, id };
    },
  };
}

/** Returns a function that lets the user choose the city of the home pages. */
export function useHomeCityPicker() {
  const page = usePage();
  const { pickCity } = usePickers();
  return async () => {
    const city = await pickCity();
    if (!city) return;
    // `nearby` isn't part of the first screen.
    const isFound = await page.runTask(() =>
      withLoader(async () => (await keepPageContext(import('./nearby'))).chooseCity(city.name)),
    );
    if (!isFound) showToast(NETWORK_ERROR_TEXT);
  };
}
