import type { AddressRecord } from '@/screens/account/requests';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';

/** Where goods go, as the address picker tells it and orders take it. */
export type DeliveryAddress = Pick<AddressRecord, 'person' | 'tel' | 'addr' | 'cityCode' | 'prov' | 'city' | 'county'>;

/** The user's default address, or the first one. */
export async function defaultAddress(): Promise<DeliveryAddress | undefined> {
  const reply = await _getApi('', 'My/addrList', { userGuid: userGuid() }, 'NO');
  const list = reply?.status === 200 ? reply.list ?? [] : [];
  const found = list.find(({ is_default }) => Number(is_default) === 1) ?? list[0];
  if (!found) return undefined;
  const { person, tel, addr, cityCode, prov, city, county } = found;
  return { person, tel, addr, cityCode, prov, city, county };
}
