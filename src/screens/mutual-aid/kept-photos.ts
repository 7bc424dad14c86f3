import { onScopeDispose, type Ref, watch } from 'vue';
import { store } from '@/engine/store';
import type { PhotoSlots } from '@/widget/script/photo-slots';

interface KeptPhotos {
  names: (string | null)[];
  keptAt: number;
}
/** Later the photos would be those of another time, or of another accident. */
export const MAX_KEPT_MS = 24 * 60 * 60 * 1000;

/**
 * Keeps the names of uploaded photos until the page closes, and restores them: a phone that is short of memory ends the
 * app while its camera is open. `folder` says whose photos they are.
 */
export function useKeptPhotos(folder: string, names: Ref<PhotoSlots>, setPhoto: (slot: number, name: string) => void) {
  const key = `photos/${folder}`;
  const kept = store.get<KeptPhotos>(key);
  if (kept && Date.now() - kept.keptAt < MAX_KEPT_MS)
    for (const [slot, name] of kept.names.entries()) if (name) setPhoto(slot, name);
  watch(names, () => store.set(key, { names: names.value, keptAt: Date.now() }), { deep: true });
  onScopeDispose(() => store.remove(key));
}
