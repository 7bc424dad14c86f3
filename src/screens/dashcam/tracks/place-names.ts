import { onScopeDispose, reactive } from 'vue';
import { addressAt } from '@/engine/modules/map/places';
import type { Position } from '@/engine/phone';

const keyOf = ({ lng, lat }: Position) => `${lng},${lat}`;

/** The addresses of places, looked up one at a time. A failure ends the search; what is left waits for the next call. */
export function usePlaceNames() {
  const names = reactive(new Map<string, string>());
  const waiting: Position[] = [];
  let looking = false;
  onScopeDispose(() => waiting.splice(0));

  async function lookUp(places: Position[]) {
    waiting.push(...places);
    if (looking) return;
    looking = true;
    for (let next = waiting[0]; next; next = waiting[0]) {
      const found = names.has(keyOf(next)) || await addressAt(next);
      if (!found) break;
      if (found !== true) names.set(keyOf(next), found.address);
      waiting.shift();
    }
    looking = false;
  }
  return { lookUp, nameOf: (place: Position) => names.get(keyOf(place)) ?? '' };
}
