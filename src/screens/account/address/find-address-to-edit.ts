import type { AddressRecord } from '@/widget/requests';

/** The address for the form that edits it. The only address is the default one, whatever the server says. */
export function findAddressToEdit(addresses: AddressRecord[], wantedId: string) {
  const address = addresses.find(({ id }) => id === wantedId);
  return address && { ...address, ...(addresses.length === 1 && { is_default: 1 }) };
}
