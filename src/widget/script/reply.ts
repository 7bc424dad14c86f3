import { computed, getCurrentScope, ref, shallowRef } from 'vue';
import { showToastUnlessReported, showToast } from '@/engine/dialogs';
import { getPageContext, keepPageContext, runInContext } from '@/engine/page-context';
import { isSameJson, useAutoRefresh } from './auto-refresh';
import { withLoader } from './tk';
import { isRefused, NETWORK_ERROR_TEXT } from './url';

interface ReplyOptions<Reply> {
  /** Runs once, with the first reply that isn't refused: for defaults and questions that a reload must not repeat. */
  onFirstReply?: (reply: Reply) => unknown;
  /** `onFirstReply` also gets a refusal: the page can't go on then. */
  alsoWhenRefused?: true;
  /** Whether the page can show this reply. */
  canShow?: (reply: Reply) => boolean;
}

/**
 * The request for the data. All its parameters are optional, as the first load and those in the background pass none.
 */
type FetchReply<Reply, Args extends unknown[]> = ((...args: Args) => Promise<Reply | undefined>) &
  (() => Promise<Reply | undefined>);

/*
 * What to do with a reply:
 *
 *     the page shows it                                    useReply
 *     the page shows it, and needs `status` 200            useOkReply
 *     a tap needs `status` 200; others are told            requireOkReply
 *     it is a page of a list, where 201 may mean "none"    getRows
 *     did the server refuse? 201 isn't always a refusal    isRefused
 */

/**
 * Loads data when the page opens, again with `load`, and in the background when another request has changed the data;
 * so `fetchReply` must do no more than ask. `reply` keeps the last one. For a different request, `loadOrClear` drops
 * the old reply if the new one fails, and `clearAndLoad` drops it at once, for another tab or city. All three hand
 * their arguments on to `fetchReply`: where it takes any, write `@click="load()"`, or it gets the click.
 */
export function useReply<Reply, Args extends unknown[] = []>(
  fetchReply: FetchReply<Reply, Args>,
  { onFirstReply, alsoWhenRefused, canShow = () => true }: ReplyOptions<Reply> = {},
) {
  const context = getPageContext();
  const scope = getCurrentScope()!;
  const reply = shallowRef<Reply>();
  const failed = ref(false);
  let lastRequestId = 0;
  let runningLoad: Promise<unknown> | undefined;
  let isFirstDone = !onFirstReply;

  const { loadVisibly, loadSilently, pauseTapsIfShown, reloadLater } = useAutoRefresh(
    async () => {
      const previousLoad = runningLoad;
      await previousLoad;
      // A newer request is already running.
      if (runningLoad !== previousLoad) return;
      const requestId = ++lastRequestId;
      const newReply = await loadSilently(fetchReply);
      if (!newReply || requestId !== lastRequestId || isSameJson(newReply, reply.value)) return;
      if (reply.value) pauseTapsIfShown();
      setReply(newReply);
    },
    { canShow },
  );

  function setReply(newReply: Reply | undefined) {
    reply.value = newReply;
    failed.value = !newReply || isRefused(newReply);
    if (isFirstDone || !scope.active || !newReply || !canShow(newReply) || (isRefused(newReply) && !alsoWhenRefused))
      return;
    isFirstDone = true;
    runInContext(context, () => onFirstReply!(newReply));
  }

  /** `isForTap`: a tap waits for the reply, so a failure is reported. */
  async function runLoad(
    fetchNow: () => Promise<Reply | undefined>,
    { keepsOldReply, isForTap }: { keepsOldReply?: true; isForTap?: true },
  ) {
    const requestId = ++lastRequestId;
    const { startedByTap } = getPageContext();
    failed.value = false;
    if (isRefused(reply.value)) reply.value = undefined;
    const newReply = await loadVisibly(fetchNow, { showsFailure: !isForTap });
    if (requestId !== lastRequestId) return;
    const isUsable = newReply && !isRefused(newReply);
    setReply(isUsable || !keepsOldReply ? newReply : (reply.value ?? newReply));
    if (newReply || !reply.value) return;
    // The old data is still shown: tell the user that it isn't new.
    if (startedByTap) showToastUnlessReported(NETWORK_ERROR_TEXT);
    reloadLater();
  }
  const load = (...args: Args) => (runningLoad = runLoad(() => fetchReply(...args), { keepsOldReply: true }));
  const loadOrClear = (...args: Args) => (runningLoad = runLoad(() => fetchReply(...args), {}));
  function clearAndLoad(...args: Args) {
    reply.value = undefined;
    return load(...args);
  }
  runningLoad = runLoad(fetchReply, { keepsOldReply: true });

  let lastTap = 0;
  /**
   * For a tap that needs the reply: waits for the running request, repeats it if it failed, and reports a second
   * failure. Only the last of several taps goes on.
   */
  async function requireReply() {
    const tap = ++lastTap;
    const getShownReply = () => (reply.value && canShow(reply.value) ? reply.value : undefined);
    if (getShownReply()) return getShownReply();
    await withLoader(async () => {
      let awaitedLoad: typeof runningLoad;
      // A newer load may have started meanwhile.
      while (!getShownReply() && awaitedLoad !== runningLoad) {
        awaitedLoad = runningLoad;
        await keepPageContext(Promise.resolve(awaitedLoad));
      }
      if (getShownReply() || tap !== lastTap) return;
      runningLoad = runLoad(fetchReply, { keepsOldReply: true, isForTap: true });
      await runningLoad;
    });
    return tap === lastTap ? getShownReply() : undefined;
  }
  return { reply, failed, load, loadOrClear, clearAndLoad, requireReply };
}

/** The reply if its `status` is 200; otherwise `undefined` and a toast with the reason. */
export function requireOkReply<Reply extends { status?: number; msg?: string }>(
  reply: Reply | undefined,
  position: 'middle' | 'bottom' = 'middle',
) {
  if (reply?.status === 200) return reply as Extract<Reply, { status: 200 }>;
  if (reply?.msg) showToast(reply.msg, position);
  return undefined;
}

/**
 * For changes that must not run twice, such as deleting a row. If no reply came, `checkDone` asks the server whether
 * the change was made; if so, a success with `successMessage` is returned in place of the lost reply. Send the request
 * with `{ withoutReply: 'silent' }`, since a failure is reported here.
 */
export async function recoverLostReply<Reply extends object>(
  reply: Reply | undefined,
  successMessage: string,
  checkDone: () => Promise<boolean>,
) {
  if (reply && !('isUnanswered' in reply)) return reply;
  if (await checkDone()) return { status: 200, code: 200, msg: successMessage } as unknown as Reply;
  showToast(NETWORK_ERROR_TEXT);
  return undefined;
}

/**
 * Whether a deleted row is gone from all pages of a list, for `recoverLostReply`; `false` without an answer.
 * `fetchRows` gets the page's number, and how many rows come before it.
 */
export async function isRowGone<Row>(
  fetchRows: (page: number, offset: number) => Promise<Row[] | undefined>,
  isRow: (row: Row) => boolean,
) {
  for (let page = 1, offset = 0; ; page++) {
    const rows = await fetchRows(page, offset);
    if (!rows?.length) return Boolean(rows);
    if (rows.some(isRow)) return false;
    offset += rows.length;
  }
}

/**
 * The rows of a list: `[]` if a 201 or 202 says that there are none (or no more), `undefined` if refused. Pass `rows`
 * if the reply has them elsewhere than in `list`.
 */
export function getRows<Row>(reply: { status?: number; list?: Row[] } | undefined, rows = reply?.list) {
  if (reply?.status === 202 && !isRefused(reply)) return [];
  return [200, 201].includes(reply?.status ?? 0) && !isRefused(reply) ? rows || [] : undefined;
}

/**
 * `useReply` for pages that need `status` 200: `okReply` is the reply if it has that status, or the one before while a
 * new one loads. Any other is explained in a toast. `reply` without `okReply`: there is no data to show.
 */
export function useOkReply<Reply extends { status: number; msg: string }, Args extends unknown[] = []>(
  fetchReply: FetchReply<Reply, Args>,
  {
    onFirstReply,
    position,
  }: { onFirstReply?: (reply: Extract<Reply, { status: 200 }>) => unknown; position?: 'middle' | 'bottom' } = {},
) {
  type OkReply = Extract<Reply, { status: 200 }>;
  const isOk = (reply?: Reply): reply is OkReply => reply?.status === 200;
  const loaded = useReply(
    async (...args: Args | []) => {
      const reply = await fetchReply(...(args as Args));
      if (isRefused(reply)) requireOkReply(reply, position);
      else if (reply && !isOk(reply)) showToastUnlessReported(reply.msg, position ?? 'middle');
      return reply;
    },
    { onFirstReply: reply => onFirstReply?.(reply as OkReply), canShow: isOk },
  );
  const okReply = computed<OkReply | undefined>(previousReply =>
    isOk(loaded.reply.value)
      ? loaded.reply.value
      : loaded.reply.value || loaded.failed.value
        ? undefined
        : previousReply,
  );
  return { ...loaded, okReply, requireReply: loaded.requireReply as () => Promise<OkReply | undefined> };
}
