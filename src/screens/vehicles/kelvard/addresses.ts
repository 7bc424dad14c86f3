import { addressAt } from '@/engine/modules/map/places';
import type { ObdPlace } from './requests';

/** An address that does not come in this time counts as not found, so that others needn't wait for it. */
const PATIENCE_MS = 6000;
const silence = () => new Promise<undefined>(resolve => setTimeout(resolve, PATIENCE_MS));

export async function addressOf({ lon, lat }: ObdPlace) {
  const found = await Promise.race([addressAt({ lat: Number(lat), lng: Number(lon) }), silence()]);
  return found?.address || undefined;
}
