import { watch } from 'vue';
import { lookUpAddress } from '@/engine/modules/map/places';
import type { ObdPosition } from './requests';

/** After this time the address counts as not found, and the next row gets its turn. */
const TIMEOUT_MS = 6000;
const waitForTimeout = () => new Promise<undefined>(resolve => setTimeout(resolve, TIMEOUT_MS));

export async function findAddress({ lon, lat }: ObdPosition) {
  const found = await Promise.race([lookUpAddress({ lat: Number(lat), lng: Number(lon) }), waitForTimeout()]);
  return found?.address || undefined;
}

/** Looks up one row after the other, since the map service refuses some parallel requests. New rows end the old run. */
export const lookUpRowsOnChange = <Row>(getRows: () => Row[], lookUp: (row: Row) => Promise<unknown>) =>
  watch(getRows, async (rows, _, onCleanup) => {
    let isCancelled = false;
    onCleanup(() => {
      isCancelled = true;
    });
    for (const row of rows) {
      if (isCancelled) return;
      await lookUp(row);
    }
  });
