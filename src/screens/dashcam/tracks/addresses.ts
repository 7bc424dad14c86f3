import { onScopeDispose, reactive } from 'vue';
import { lookUpAddress } from '@/engine/modules/map/places';
import type { Position } from '@/engine/phone';

const getKey = ({ lng, lat }: Position) => `${lng},${lat}`;

/** Addresses of positions, which are looked up one at a time. After a failure the rest waits for the next call. */
export function useAddresses() {
  const addresses = reactive(new Map<string, string>());
  const queue: Position[] = [];
  let isLookingUp = false;
  onScopeDispose(() => queue.splice(0));

  async function loadAddresses(positions: (Position | undefined)[]) {
    queue.push(...positions.filter(position => position !== undefined));
    if (isLookingUp) return;
    isLookingUp = true;
    for (let next = queue[0]; next; next = queue[0]) {
      const found = addresses.has(getKey(next)) || (await lookUpAddress(next));
      if (!found) break;
      if (found !== true) addresses.set(getKey(next), found.address);
      queue.shift();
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
