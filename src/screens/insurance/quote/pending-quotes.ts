import { usePage } from '@/engine/page';
import { getPageContext, type LoadContext, runInContext } from '@/engine/page-context';
import { persistentStore } from '@/engine/store';
import { useSubmit } from '@/widget/script/submit';
import { _getApi } from '@/widget/script/url';
import { userGuid } from '@/widget/script/user';
import type { QuoteGroup } from './requests';

const RETRY_MS = 5000;

/** `pending`: the user has started the automatic quotes of this group, but the server hasn't answered yet. */
type StartState = 'pending' | 'started';
const startKey = ({ groupNum }: QuoteGroup) => `quoteStart/${userGuid()}/${groupNum}`;
const getStartState = (group: QuoteGroup) => persistentStore.get<StartState>(startKey(group));
const setStartState = (group: QuoteGroup, state: StartState) => persistentStore.set(startKey(group), state);

/** Remembers that the server still has to start the automatic quotes of this group. */
export const rememberToStartQuotes = (group: QuoteGroup) => setStartState(group, 'pending');
/** Whether the user has started the automatic quotes of this group on this phone. */
export const hasStartedQuotes = (group: QuoteGroup) => getStartState(group) !== undefined;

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

/** Starts the automatic quotes if the server still has to, and retries until it answers. */
export function startPendingQuotes(group: QuoteGroup) {
  const { submit: start } = useSubmit(async () => {
    if (getStartState(group) === 'pending') {
      if (!(await requestQuotes(group))) return;
      setStartState(group, 'started');
    }
    stop();
  });
  const stop = usePage().repeat(RETRY_MS, start);
  void start();
}
