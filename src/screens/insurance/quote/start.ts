import { usePage } from '@/engine/page';
import { owned } from '@/engine/store';
import { useSending } from '@/widget/script/sending';
import { _getApi } from '@/widget/script/url';
import type { QuoteGroup } from './requests';

const AGAIN_MS = 5000;

/**
 * Automatic quotes wait for good until the server has agreed to begin them. Without an answer it is told again,
 * after a refusal when the user comes back for the quotes. `isNew` is for the page that begins them.
 */
export function useQuoteStart(group: QuoteGroup, isNew = false) {
  const untold = `untoldQuotes/${group.groupNum}`;
  if (isNew) owned.set(untold, true);
  const { send: start } = useSending(async () => {
    if (!owned.get(untold)) return stop();
    const reply = await _getApi('', 'Bx/autoQuotes', group, 'NO', { changes: ['Bx/groupComList'] });
    if (!reply) return;
    if (reply.status === 200) owned.remove(untold);
    stop();
  });
  const stop = usePage().repeat(AGAIN_MS, start);
  void start();
}
