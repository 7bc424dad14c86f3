import { usePage } from '@/engine/page';
import { owned } from '@/engine/store';
import { useSending } from '@/widget/script/sending';
import { _getApi } from '@/widget/script/url';
import type { QuoteGroup } from './requests';

const AGAIN_MS = 5000;

/**
 * Automatic quotes wait for good until the server has been told to begin them. Without an answer it is told again,
 * also when the user comes back for the quotes later. `isNew` is for the page that begins them.
 */
export function useQuoteStart(group: QuoteGroup, isNew = false) {
  const untold = `untoldQuotes/${group.groupNum}`;
  if (isNew) owned.set(untold, true);
  const { send: start } = useSending(async () => {
    const isTold = !owned.get(untold) || await _getApi('', 'Bx/autoQuotes', group, 'NO', { changes: ['Bx/groupComList'] });
    if (!isTold) return;
    owned.remove(untold);
    stop();
  });
  const stop = usePage().repeat(AGAIN_MS, start);
  void start();
}
