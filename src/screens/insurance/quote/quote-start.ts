import { usePage } from '@/engine/page';
import { getPageContext, type LoadContext, runInContext } from '@/engine/page-context';
import { persistentStore } from '@/engine/store';
import { useSubmit } from '@/widget/script/submit';
import { _getApi } from '@/widget/script/url';
import type { QuoteGroup } from './requests';

const RETRY_MS = 5000;

/** Asks the server to start the automatic quotes, and retries until it answers. `isNew`: first call for this group. */
export function useQuoteStart(group: QuoteGroup, isNew = false) {
  const pendingKey = `untoldQuotes/${group.groupNum}`;
  if (isNew) persistentStore.set(pendingKey, true);
  const { send: start } = useSubmit(async () => {
    if (!persistentStore.get(pendingKey)) return stop();
    const reading: LoadContext = { paths: new Set() };
    await runInContext({ ...getPageContext(), dataLoad: reading }, () => _getApi('', 'Bx/autoQuotes', group, 'NO', { changes: ['Bx/groupComList'] }));
    if (reading.outcome === 'silent') return;
    persistentStore.remove(pendingKey);
    stop();
  });
  const stop = usePage().repeat(RETRY_MS, start);
  void start();
}
