import { computed, shallowRef, watch } from 'vue';
import { usePage } from '@/engine/page';
import { closeWin, windows } from '@/engine/windows';
import type { AddressRecord } from '../requests';
import type { VehiclePickerType, VehicleRecord } from '../vehicle';
import { rowsOf, useAnswer } from './answer';
import { isSame } from './reading';
import { _showToast } from './tk';
import { _getApi } from './url';
import { userGuid } from './user';
import { openInWin } from './win';

/** Lets a page have things chosen. Each function opens a picker and settles with the choice, or with nothing when the user goes back without one. */
export function usePickers() {
  const page = usePage();
  const asker = { winName: page.winName, frameName: page.frameName };

  /** What the picker in this window calls the function of this name with. */
  const answerFrom = <Values extends unknown[]>(window: string, name: string) => new Promise<Values | []>(resolve => {
    const settle = (values: Values | []) => {
      stop();
      resolve(values);
    };
    const stop = watch(() => windows.some(open => open.name === window), isOpen => { if (!isOpen) settle([]); });
    page.answer(name, (...values: Values) => {
      settle(values);
      closeWin(window);
    });
  });

  return {
    async pickAddress(title = '选择地址') {
      openInWin({ name: 'addrList', page: 'public/addr-list', title, data: { winName: page.winName, frmName: page.frameName, type: 'WHOLE' } });
      const [address] = await answerFrom<[AddressRecord]>('addrList', 'setAddr');
      return address;
    },
    /** What the picker does with a car that isn't authenticated depends on the type. */
    async pickCar(type: VehiclePickerType, title: string, name = 'chooseCar') {
      openInWin({ name, page: 'public/pb-choose', title, data: { type, ...asker } });
      const [car] = await answerFrom<[VehicleRecord]>(name, '_chooseCar');
      return car;
    },
    async _dataChooseCity(title = '选择城市', name = 'chooseCity') {
      openInWin({ name, page: 'public/bx-all-city', title, data: asker });
      const [city, code = ''] = await answerFrom<[string, string]>(name, '_callbackChooseCity');
      return city === undefined ? undefined : { name: city, code };
    },
    /** Some insurers have no id, and only the newer picker tells it. */
    async _dataChooseBxcom(page: 'public/bx-all-coms' | 'public/bx-all-coms_new' = 'public/bx-all-coms') {
      openInWin({ name: 'bxcom', page, title: '选择保险公司', data: asker });
      const [insurer, , id = ''] = await answerFrom<[string, string, string?]>('bxcom', '_callbackChooseBxcom');
      return insurer === undefined ? undefined : { name: insurer, id };
    },
  };
}

const parts = ['person', 'tel', 'addr', 'cityCode', 'prov', 'city', 'county'] as const;
/** Where goods go, as orders take it. */
export type DeliveryAddress = Pick<AddressRecord, typeof parts[number]>;

const names: Partial<Record<typeof parts[number], string>> = { person: '收货人', tel: '联系电话', addr: '详细地址' };
const lacks = (address: Partial<DeliveryAddress>) => parts.find(part => !address[part]);

/** The address if orders can go there. Otherwise the user is told where `tells` says that there is `none`, or what it lacks. */
function wholeAddress(address: Partial<DeliveryAddress> | undefined, tells?: 'middle' | 'bottom', none = '请添加收货地址') {
  const missing = address && lacks(address);
  if (address && !missing) return Object.fromEntries(parts.map(part => [part, address[part]])) as DeliveryAddress;
  if (tells) _showToast(missing ? `收货地址缺少${names[missing] ?? '所在地区'}，请在“地址管理”中补充` : none, tells);
  return undefined;
}

/** The default address, or the first one: of those that are whole, if there are any. */
function preferred(list: AddressRecord[] = []) {
  const whole = list.filter(address => !lacks(address)), usable = whole.length ? whole : list;
  return usable.find(({ is_default }) => Number(is_default) === 1) ?? usable[0];
}

/**
 * Where an order goes: to the user's default address or the first one, until another is chosen. With one handed over nobody is asked.
 * With `tells` a user without any hears of it at once.
 */
export function useAddress(handed?: Partial<DeliveryAddress>, tells?: 'middle' | 'bottom') {
  const { pickAddress } = usePickers();
  const chosen = shallowRef(wholeAddress(handed));
  const { reply: list, failed, load, need } = useAnswer(async () => chosen.value ? undefined : rowsOf(await _getApi('', 'My/addrList', { userGuid: userGuid() }, 'NO')), {
    begin: known => wholeAddress(preferred(known), tells),
  });
  const address = computed<DeliveryAddress | undefined>(before => {
    const now = chosen.value ?? wholeAddress(preferred(list.value));
    return isSame(now, before) ? before : now;
  });

  async function chooseAddress() {
    const picked = await pickAddress();
    if (picked) chosen.value = wholeAddress(picked, tells ?? 'middle') ?? chosen.value;
    // One may have been added all the same.
    else if (!address.value) await load();
  }
  /** For a tap that can't do without: asks again if the list hasn't come. Only of a list without an address it is said that there is none. */
  async function needAddress(none?: string) {
    if (!address.value && await need()) wholeAddress(preferred(list.value), tells ?? 'middle', none);
    return address.value;
  }
  return { address, chooseAddress, needAddress, addressFailed: computed(() => failed.value && !address.value), loadAddress: load };
}
