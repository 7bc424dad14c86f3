import { usePage } from '@/engine/page';
import { getPageContext, type LoadContext, runInContext } from '@/engine/page-context';
import { persistentStore } from '@/engine/store';
import { useSubmit } from '@/widget/script/submit';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';
import type { QuoteGroup } from './requests';

const RETRY_MS = 5000;

const pendingKey = ({ groupNum }: QuoteGroup) => `untoldQuotes/${userGuid()}/${groupNum}`;
/** Remembers that the server still has to start the automatic quotes of this group. */
export const rememberToStartQuotes = (group: QuoteGroup) => persistentStore.set(pendingKey(group), true);
/** Remembers that the user still has to confirm the car's owner: until then, no quote of this group starts. */
export const rememberToConfirmOwner = (group: QuoteGroup) => persistentStore.set(pendingKey(group), 'owner');
export const isOwnerUnconfirmed = (group: QuoteGroup) => persistentStore.get(pendingKey(group)) === 'owner';

/**
 * Asks the server to start the automatic quotes. Resolves with whether it has answered, even with a refusal or an
 * error.
 */
async function requestQuotes(group: QuoteGroup) {
  const dataLoad: LoadContext = { paths: new Set() };
  await runInContext({ ...getPageContext(), dataLoad }, () =>
    _getApi('Bx/autoQuotes', group, { loader: false, changes: ['Bx/groupComList'] }),
  );
  return dataLoad.outcome !== 'silent';
}

/** Starts the automatic quotes if they are marked as pending, and retries until the server answers. */
export function startPendingQuotes(group: QuoteGroup) {
  const { submit: start } = useSubmit(async () => {
    if (persistentStore.get<true | 'owner'>(pendingKey(group)) === true) {
      if (!(await requestQuotes(group))) return;
      persistentStore.remove(pendingKey(group));
    }
    stop();
  });
  const stop = usePage().repeat(RETRY_MS, start);
  void start();
}
