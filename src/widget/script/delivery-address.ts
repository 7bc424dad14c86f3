import { computed, shallowRef } from 'vue';
import { chooseButton } from '@/engine/dialogs';
import type { AddressRecord } from '../requests';
import { isSameJson } from './auto-refresh';
import { usePickers } from './pickers';
import { getRows, useReply } from './reply';
import { _showToast } from './tk';
import { _getApi } from './url';
import { userGuid } from './user';
import { openInWin } from './win';

const addressFields = ['person', 'tel', 'addr', 'cityCode', 'prov', 'city', 'county'] as const;
/** Delivery address of an order. */
export type DeliveryAddress = Pick<AddressRecord, (typeof addressFields)[number]>;

const fieldLabels: Partial<Record<(typeof addressFields)[number], string>> = {
  person: '收货人',
  tel: '联系电话',
  addr: '详细地址',
};
const findMissingField = (address: Partial<DeliveryAddress>) => addressFields.find(field => !address[field]);

/** The address if it is complete. */
const toDeliveryAddress = (address?: Partial<DeliveryAddress>) =>
  address && !findMissingField(address)
    ? (Object.fromEntries(addressFields.map(field => [field, address[field]])) as DeliveryAddress)
    : undefined;

const NO_ADDRESS_TEXT = '请添加收货地址';
/** Offers the form that adds an address, or completes the user's `known` one. Returns whether the user has opened it. */
async function offerAddressForm(known: AddressRecord | undefined, noAddressText = NO_ADDRESS_TEXT) {
  const missing = known && findMissingField(known);
  const question = missing ? `收货地址缺少${fieldLabels[missing] ?? '所在地区'}` : noAddressText;
  if ((await chooseButton(question, { title: '提示', buttons: ['去填写', '取消'] })) !== 0) return false;
  openInWin({
    name: 'userMyAddrAdd',
    page: 'user-my-addr-add',
    title: known ? '编辑地址' : '添加新地址',
    data: known ?? {},
  });
  return true;
}

/** The default address, even an incomplete one. Without a default the first complete one, or else the first. */
const findDefaultAddress = (list: AddressRecord[] = []) =>
  list.find(({ is_default }) => Number(is_default) === 1) ??
  list.find(address => !findMissingField(address)) ??
  list[0];

/**
 * Delivery address of an order: `initialAddress`, or the user's default, until another is chosen. With `toastPosition`
 * a user without an address is told at once, and one whose default is incomplete can complete it.
 */
export function useDeliveryAddress(initialAddress?: Partial<DeliveryAddress>, toastPosition?: 'middle' | 'bottom') {
  const { pickAddress } = usePickers();
  const chosen = shallowRef(toDeliveryAddress(initialAddress));
  /** Id of an incomplete address that the user has picked and opened: once complete, it is the order's. */
  const openedId = shallowRef<string>();
  const {
    reply: list,
    failed,
    load,
    requireReply,
  } = useReply(async () => getRows(await _getApi('My/addrList', { userGuid: userGuid() }, { loader: false })), {
    onFirstReply(known) {
      const found = findDefaultAddress(known);
      if (!toastPosition || chosen.value || openedId.value || toDeliveryAddress(found)) return undefined;
      return found ? offerAddressForm(found) : _showToast(NO_ADDRESS_TEXT, toastPosition);
    },
  });
  const address = computed<DeliveryAddress | undefined>(previous => {
    const opened = list.value?.find(({ id }) => id === openedId.value);
    const current = toDeliveryAddress(opened) ?? chosen.value ?? toDeliveryAddress(findDefaultAddress(list.value));
    return isSameJson(current, previous) ? previous : current;
  });
  const addressFailed = computed(() => failed.value && !address.value);

  async function chooseAddress() {
    const picked = await pickAddress();
    const complete = toDeliveryAddress(picked);
    if (complete) {
      chosen.value = complete;
      openedId.value = undefined;
    } else if (picked && (await offerAddressForm(picked))) openedId.value = picked.id;
    if (addressFailed.value) await load();
  }
  /**
   * For a tap that needs an address: reloads a missing list, and offers the form if there is no usable address.
   * `noAddressText` shows if the list has none at all.
   */
  async function requireAddress(noAddressText?: string) {
    if (!address.value && (await requireReply()) && !address.value)
      await offerAddressForm(findDefaultAddress(list.value), noAddressText);
    return address.value;
  }
  return { address, chooseAddress, requireAddress, addressFailed, loadAddress: load };
}
