import { onScopeDispose, reactive } from 'vue';
import { lookUpAddress } from '@/engine/modules/map/places';
import type { Position } from '@/engine/phone';

const DECIMALS = 3;
/** Places that are less than about 100 m apart share an address, as drives begin and end in the same streets. */
const getKey = ({ lng, lat }: Position) => `${lng.toFixed(DECIMALS)},${lat.toFixed(DECIMALS)}`;

/**
 * Addresses of positions, which are looked up one at a time. After one that isn't found, the rest wait for the next
 * call, as many phones share what the map may be asked for.
 */
export function useAddressLookup() {
  const addresses = reactive(new Map<string, string>());
  const queue: Position[] = [];
  let isLookingUp = false;
  onScopeDispose(() => queue.splice(0));

  async function loadAddresses(positions: (Position | undefined)[]) {
    queue.push(...positions.filter(position => position !== undefined));
    if (isLookingUp) return;
    isLookingUp = true;
    for (let next = queue.shift(); next; next = queue.shift()) {
      const key = getKey(next);
      if (addresses.has(key)) continue;
      const found = await lookUpAddress(next);
      if (!found) {
        queue.push(next);
        break;
      }
      addresses.set(key, found.address);
    }
    isLookingUp = false;
  }
  return {
    loadAddresses,
    /** The address, or '' until it is found; `fallback` if the position is unknown. */
    getAddress: (position: Position | undefined, fallback: string) =>
      position ? (addresses.get(getKey(position)) ?? '') : fallback,
  };
}
