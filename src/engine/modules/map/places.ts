import { request } from '../../http';
import type { Position } from '../../phone';

/** Something on the map that has a name. */
export interface Place extends Position { name: string; address: string }

interface Found { status: string | number; info: string }
/** The service takes six decimals at most. */
const decimals = (degrees: number) => Math.round(degrees * 1e6) / 1e6;
export const lngLat = ({ lng, lat }: Position) => `${decimals(lng)},${decimals(lat)}`;
function positionIn(text: string): Position {
  const [lng = 0, lat = 0] = text.split(',').map(Number);
  return { lng, lat };
}

/** Asks the map web service; nothing when it does not answer, or not well. */
async function ask<Reply>(path: string, fields: object) {
  const { reply } = await request<Found & Reply>({ url: `/map/v3/${path}`, method: 'GET', fields: { output: 'json', ...fields } });
  return Number(reply?.status) === 1 && reply?.info === 'OK' ? reply : undefined;
}

/** The service writes an empty list where it has no text. */
type Text = string | [];
const textOf = (text: Text = '') => String(text);
interface Regeo {
  regeocode?: {
    formatted_address?: Text;
    addressComponent?: { province?: Text; city: Text; district: Text; adcode: Text; township?: Text; streetNumber?: { street: Text; number: Text } };
  };
}
/** What stands at a position. `adcode` is the district's national code. */
export async function addressAt(position: Position) {
  const reply = await ask<Regeo>('geocode/regeo', { location: lngLat(position), radius: '3' });
  if (!reply?.regeocode?.addressComponent) return undefined;
  const { formatted_address, addressComponent: { streetNumber, ...parts } } = reply.regeocode;
  const province = textOf(parts.province);
  const district = textOf(parts.district);
  return {
    address: textOf(formatted_address), province, district, adcode: textOf(parts.adcode), township: textOf(parts.township),
    // No city stands between a municipality and its districts, nor above the few towns that a province governs itself.
    city: textOf(parts.city) || (province.endsWith('市') ? province : district),
    street: textOf(streetNumber?.street), number: textOf(streetNumber?.number),
  };
}

/** Where a city or an address is. */
export async function positionOf(address: string, city = '') {
  const reply = await ask<{ geocodes?: { location?: string }[] }>('geocode/geo', { address, city });
  const [first] = reply?.geocodes ?? [];
  return first?.location ? positionIn(first.location) : undefined;
}

interface Pois { pois?: { name: string; address: Text; location?: string }[] }
const placesIn = (reply: Pois | undefined) => reply && (reply.pois || []).flatMap(({ name, address, location }): Place[] => location ? [{ name, address: textOf(address), ...positionIn(location) }] : []);

/** How many places come at a time. A page with fewer is the last one. */
export const PLACES_A_PAGE = 20;

/** Places by their name or kind within so many metres, the nearest first, each with its distance in metres. */
export async function searchNearby(words: string, near: Position, { page = 1, radius = 5000 } = {}) {
  const found = placesIn(await ask<Pois>('place/around', { keywords: words, location: lngLat(near), radius, sortrule: 'distance', offset: PLACES_A_PAGE, page }));
  return found?.map(place => ({ ...place, metres: Math.round(distance(near, place)) }));
}
export const searchInCity = async (words: string, city: string, page = 1) => placesIn(await ask<Pois>('place/text', { keywords: words, city, offset: PLACES_A_PAGE, page }));

/** A place whose name begins like what is being typed. Lines and districts have no position of their own. */
export interface Tip { name: string; district: string; place?: Position }
/** Only the answer to the latest question counts; an older one gives nothing. */
export function useSuggestions() {
  let latest = 0;
  return async (words: string, city = '') => {
    const order = ++latest;
    const reply = await ask<{ tips?: { name: string; district: Text; location: Text }[] }>('assistant/inputtips', { keywords: words, city });
    if (order !== latest) return undefined;
    return reply && (reply.tips || []).map(({ name, district, location }): Tip => ({ name, district: textOf(district), place: textOf(location) ? positionIn(textOf(location)) : undefined }));
  };
}

interface Driving { route?: { paths?: { distance: string; duration: string; steps?: { polyline?: string }[] }[] } }
/** The way by car: metres, seconds, and the line to draw. */
export async function routeBetween(from: Position, to: Position) {
  const reply = await ask<Driving>('direction/driving', { origin: lngLat(from), destination: lngLat(to) });
  const [best] = reply?.route?.paths ?? [];
  return best && { metres: Number(best.distance), seconds: Number(best.duration), line: (best.steps || []).flatMap(({ polyline }) => polyline?.split(';').map(positionIn) ?? []) };
}

const EARTH_M = 6_371_000;
const radians = (degrees: number) => degrees * Math.PI / 180;
/** Metres as the crow flies. */
export function distance(from: Position, to: Position) {
  const half = (a: number, b: number) => Math.sin(radians(b - a) / 2) ** 2;
  const part = half(from.lat, to.lat) + Math.cos(radians(from.lat)) * Math.cos(radians(to.lat)) * half(from.lng, to.lng);
  return 2 * EARTH_M * Math.asin(Math.sqrt(part));
}

/** At zoom 0 one picture of 256 pixels holds the whole equator. */
const EQUATOR_M_PER_PX = 156_543;
/** The nearest zoom at which so many metres fit into so many pixels. */
export const zoomFor = (metres: number, lat: number, pixels: number) =>
  Math.floor(Math.log2(EQUATOR_M_PER_PX * Math.cos(radians(lat)) * pixels / metres));
