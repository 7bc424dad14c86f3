import { shallowRef } from 'vue';
import { locate } from '@/engine/device';
import { sendEvent } from '@/engine/events';
import { locateWithLoader } from '@/engine/locate';
import { calculateDistance, getZoomToFit, lookUpAddress, lookUpPosition } from '@/engine/modules/map/places';
import { usePage } from '@/engine/page';
import { getPageContext } from '@/engine/page-context';
import type { Position } from '@/engine/phone';
import { store } from '@/engine/store';
import { refreshData, refreshPaths } from './auto-refresh';
import { chosenCity } from './chosen-city';
import { getLastPosition } from './last-position';
import { hasPartner } from './partners';
import { useReply } from './reply';

const DEFAULT_CITY = '成都市';
/** The city that the home shows, or else the user's last known city; Chengdu if there is none. */
export const getLastCity = () => store.get('home_city') || store.get('shop_city') || DEFAULT_CITY;
/**
 * Centre of a city, by default the last one, for maps without the phone's position. Falls back to Chengdu if the city
 * isn't found.
 */
export const findCityCentre = async (city = getLastCity()) =>
  (await lookUpPosition(city)) ?? (await lookUpPosition(DEFAULT_CITY));

/**
 * Sets `chosenCity`; the phone's own city counts as none chosen. False if the map service doesn't find the city; then
 * nothing changes.
 */
export async function chooseCity(name: string) {
  const lastPosition = getLastPosition();
  const [centre, phoneAddress] = await Promise.all([
    lookUpPosition(name, name),
    lastPosition && lookUpAddress(lastPosition),
  ]);
  if (!centre && hasPartner('map')) return false;
  const phoneCity = phoneAddress?.city;
  chosenCity.value = name === phoneCity ? undefined : { name, centre, phoneCity };
  sendEvent('changeCity', { cityName: name });
  refreshPaths(['App/index']);
  return true;
}

const MOVED_M = 1000;
/** Whether the phone is so far from its earlier position that other places are near. */
export const hasMoved = (from: Position, to: Position) => calculateDistance(from, to) > MOVED_M;

const MIN_VISIBLE = 4;
/**
 * Zoom at which a map shows the nearest 4 places: `maxZoom`, or smaller until they are within `radiusPixels` of the
 * centre.
 */
export function getZoomForNearestPlaces(places: Position[], center: Position, maxZoom: number, radiusPixels: number) {
  const metres = places.map(place => calculateDistance(center, place)).sort((a, b) => a - b);
  const farthest = metres[Math.min(MIN_VISIBLE, metres.length) - 1];
  return farthest ? Math.min(maxZoom, getZoomToFit(farthest, center.lat, radiusPixels)) : maxZoom;
}

/**
 * Loads places around `chosenCenter`. Without one: around the user, or around the last city's centre if his position
 * is unknown. The page shows a failure. Once the user is found, the map moves only with a journey of the phone.
 */
export function useNearby<Found>(
  fetchPlaces: (position: Position) => Promise<Found | undefined>,
  chosenCenter?: Position,
) {
  const ownPosition = shallowRef<Position>();
  const center = shallowRef(chosenCenter);
  function showUser(position?: Position) {
    if (!position) return;
    ownPosition.value = position;
    center.value = position;
  }
  const loaded = useReply(async () => {
    if (chosenCenter) return fetchPlaces(chosenCenter);
    if (!ownPosition.value) showUser(await locateWithLoader());
    const searchCenter = ownPosition.value ?? (await findCityCentre());
    center.value ??= searchCenter;
    return searchCenter && fetchPlaces(searchCenter);
  });
  const { page } = getPageContext();
  usePage().listen('moved', async () => {
    if (chosenCenter) return;
    showUser(await locate());
    refreshData(data => data.page === page);
  });
  return { ownPosition, center, ...loaded };
}
