import { onScopeDispose, reactive } from 'vue';
import { addressAt } from '@/engine/modules/map/places';
import type { Position } from '@/engine/phone';

const getKey = ({ lng, lat }: Position) => `${lng},${lat}`;

/** Looks up the addresses of positions, one at a time. After a failure the rest waits for the next call. */
export function useAddresses() {
  const addresses = reactive(new Map<string, string>());
  const queue: Position[] = [];
  let isLookingUp = false;
  onScopeDispose(() => queue.splice(0));

  async function loadAddresses(places: Position[]) {
    queue.push(...places);
    if (isLookingUp) return;
    isLookingUp = true;
    for (let next = queue[0]; next; next = queue[0]) {
      const found = addresses.has(getKey(next)) || await addressAt(next);
      if (!found) break;
      if (found !== true) addresses.set(getKey(next), found.address);
      queue.shift();
    }
    isLookingUp = false;
  }
  return { loadAddresses, getAddress: (place: Position) => addresses.get(getKey(place)) ?? '' };
}
