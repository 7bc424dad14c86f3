import { onScopeDispose, reactive } from 'vue';
import { lookUpAddress } from '@/engine/modules/map/places';
import type { Position } from '@/engine/phone';

const getKey = ({ lng, lat }: Position) => `${lng},${lat}`;

/** Addresses of positions, which are looked up one at a time. Those that aren't found wait for the next call. */
export function useAddresses() {
  const addresses = reactive(new Map<string, string>());
  const queue: Position[] = [];
  let isLookingUp = false;
  onScopeDispose(() => queue.splice(0));

  async function loadAddresses(positions: (Position | undefined)[]) {
    queue.push(...positions.filter(position => position !== undefined));
    if (isLookingUp) return;
    isLookingUp = true;
    const notFound = new Map<string, Position>();
    for (let next = queue.shift(); next; next = queue.shift()) {
      const key = getKey(next);
      if (addresses.has(key) || notFound.has(key)) continue;
      const found = await lookUpAddress(next);
      if (found) addresses.set(key, found.address);
      else notFound.set(key, next);
    }
    queue.push(...notFound.values());
    isLookingUp = false;
  }
  return {
    loadAddresses,
    /** The address, or '' until it is found; `fallback` if the position is unknown. */
    getAddress: (position: Position | undefined, fallback: string) =>
      position ? (addresses.get(getKey(position)) ?? '') : fallback,
  };
}
