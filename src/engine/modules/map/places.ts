import { request } from '../../http';
import type { Position } from '../../phone';
import { visitPartner } from '../partner';

/** Something on the map that has a name. */
export interface Place extends Position { name: string; address: string }

interface Found { status: string | number; info: string }
const asked = ({ lng, lat }: Position) => `${lng},${lat}`;
function positionIn(text: string): Position {
  const [lng = 0, lat = 0] = text.split(',').map(Number);
  return { lng, lat };
}

/** Asks the map web service; nothing when it does not answer, or not well. */
async function ask<Reply>(path: string, fields: object) {
  const { reply } = await request<Found & Reply>({ url: `/map/v3/${path}`, method: 'GET', fields: { output: 'json', ...fields } });
  return Number(reply?.status) === 1 && reply?.info === 'OK' ? reply : undefined;
}

interface Regeo { regeocode: { formatted_address: string; addressComponent: { province: string; city: string | string[]; district: string } } }
/** What stands at a position. */
export async function addressAt(position: Position) {
  const reply = await ask<Regeo>('geocode/regeo', { location: asked(position), radius: '3' });
  if (!reply) return undefined;
  const { formatted_address: address, addressComponent: { province, city, district } } = reply.regeocode;
  // A municipality has no city below its province.
  return { address, province, city: typeof city === 'string' ? city : '', district };
}

/** Where a city or an address is. */
export async function positionOf(address: string, city = '') {
  const reply = await ask<{ geocodes: { location: string }[] }>('geocode/geo', { address, city });
  const [first] = reply?.geocodes ?? [];
  return first && positionIn(first.location);
}

interface Pois { pois: { name: string; address: string | string[]; location: string }[] }
const placesIn = (reply: Pois | undefined) => reply?.pois.map(({ name, address, location }): Place => ({ name, address: String(address), ...positionIn(location) }));

/** Places by their name, the nearest first when a position is given. */
export const searchNearby = async (words: string, near: Position, radius = 5000) => placesIn(await ask<Pois>('place/around', { keywords: words, location: asked(near), radius }));
export const searchInCity = async (words: string, city: string, page = 1) => placesIn(await ask<Pois>('place/text', { keywords: words, city, page }));

/** Names that begin what is being typed. Only the answer to the latest question counts; an older one gives nothing. */
export function useSuggestions() {
  let latest = 0;
  return async (words: string, city = '') => {
    const order = ++latest;
    const reply = await ask<{ tips: { name: string; district: string }[] }>('assistant/inputtips', { keywords: words, city });
    return order === latest ? reply?.tips : undefined;
  };
}

interface Driving { route: { paths: { distance: string; duration: string; steps: { polyline: string }[] }[] } }
/** The way by car: metres, seconds, and the line to draw. */
export async function routeBetween(from: Position, to: Position) {
  const reply = await ask<Driving>('direction/driving', { origin: asked(from), destination: asked(to) });
  const [best] = reply?.route.paths ?? [];
  return best && { metres: Number(best.distance), seconds: Number(best.duration), line: best.steps.flatMap(({ polyline }) => polyline.split(';').map(positionIn)) };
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

/** Leads the driver to a place, turn by turn. */
export const navigateTo = ({ name, address }: Place) => visitPartner('导航', `前往 ${name}\n${address}`, { 结束导航: undefined });
/** Calls a car that takes the user there. True when one was ordered. */
export const hailRide = ({ name, address }: Place) => visitPartner('打车', `前往 ${name}\n${address}`, { 已叫车: true, 取消: false });
