import { usePage } from '@/engine/page';
import { type Reading, work, workAs } from '@/engine/late';
import { owned } from '@/engine/store';
import { useSending } from '@/widget/script/sending';
import { _getApi } from '@/widget/script/url';
import type { QuoteGroup } from './requests';

const AGAIN_MS = 5000;

/**
 * Automatic quotes wait for good until the server has been told to begin them, so it is told until that gets through.
 * What it answers is nobody's business. `isNew` is for the page that begins them.
 */
export function useQuoteStart(group: QuoteGroup, isNew = false) {
  const untold = `untoldQuotes/${group.groupNum}`;
  if (isNew) owned.set(untold, true);
  const { send: start } = useSending(async () => {
    if (!owned.get(untold)) return stop();
    const reading: Reading = { paths: new Set() };
    await workAs({ ...work(), reading }, () => _getApi('', 'Bx/autoQuotes', group, 'NO', { changes: ['Bx/groupComList'] }));
    if (reading.outcome === 'silent') return;
    owned.remove(untold);
    stop();
  });
  const stop = usePage().repeat(AGAIN_MS, start);
  void start();
}
