import { locateWithLoader } from '@/engine/locate';
import type { Position } from '@/engine/phone';
import { findCityCentre } from '@/widget/script/nearby';

const FALLBACK_POSITION: Position = { lng: 104.072886, lat: 30.5768944 };
/** Default centre of a map: the phone's position as `find` gives it, else the chosen city. */
export const findMapCentre = async (find = locateWithLoader) =>
  (await find()) ?? (await findCityCentre()) ?? FALLBACK_POSITION;
