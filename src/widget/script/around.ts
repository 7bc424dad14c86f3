import { shallowRef } from 'vue';
import { locate } from '@/engine/device';
import { distance, positionOf, zoomFor } from '@/engine/modules/map/places';
import type { Position } from '@/engine/phone';
import { store } from '@/engine/store';
import { useAnswer } from './answer';

const FIRST_CITY = '成都市';
/** The city at the top of the home, or else the one where the user was last. */
export const chosenCity = () => store.get('home_city') || store.get('shop_city') || FIRST_CITY;
/** The middle of the chosen city, for a map on a phone that doesn't know where it is. The map service may not know every city. */
export const cityPlace = async (city = chosenCity()) => await positionOf(city) ?? await positionOf(FIRST_CITY);

const SOME = 4;
/** A map begins at the zoom `nearest`, or as far out as it takes to see some of these places within so many pixels of its middle. */
export function zoomToSee(places: Position[], around: Position, nearest: number, pixels: number) {
  const metres = places.map(place => distance(around, place)).sort((a, b) => a - b);
  const farthest = metres[Math.min(SOME, metres.length) - 1];
  return farthest ? Math.min(nearest, zoomFor(farthest, around.lat, pixels)) : nearest;
}

/** What a map shows around the user, or around the middle of the chosen city on a phone that doesn't know where it is. */
export function useAround<Found>(ask: (place: Position) => Promise<Found | undefined>) {
  const own = shallowRef<Position>();
  const center = shallowRef<Position>();
  const answer = useAnswer(async () => {
    own.value = await locate();
    center.value = own.value ?? await cityPlace();
    return center.value && await ask(center.value);
  });
  return { own, center, ...answer };
}
