import { onScopeDispose, watch } from 'vue';
import { listenTo } from '@/engine/events';
import { newId } from '@/engine/http';
import { getPageContext, type LoadContext, runInContext } from '@/engine/page-context';
import type { Pane } from '@/engine/windows';
import { isPaymentRunning } from './paying';

/**
 * A page's data, by server path. When a request changes one of these paths, every open page that shows it reloads silently; after a success, all
 * but the page that sent the request.
 */
interface ShownData {
  page?: Pane;
  paths: Set<string>;
  refresh: () => unknown;
  /** Needs several requests, so a hidden frame reloads only when shown. */
  onlyWhenShown?: boolean;
  /** Outdated: reloaded once no payment runs and the connection works. */
  isOutdated: boolean;
  /** Counts changes that began or ended: a reply requested before the last one may be outdated. */
  changeCount: number;
}
const shownData = new Set<ShownData>();
/** Running changes: affected pages reload only after them. */
const runningChanges = new Set<{ paths: readonly string[] }>();
const isAffected = (paths: readonly string[], shown: ShownData) => paths.some(path => shown.paths.has(path));

/** Marks the start of a change. Call the returned function at its end, with the page that shows the success itself. */
export function beginChange(paths: readonly string[]) {
  const change = { paths };
  const getAffected = () => [...shownData].filter(shown => isAffected(paths, shown));
  runningChanges.add(change);
  for (const shown of getAffected()) shown.changeCount++;
  return (successPage?: Pane) => {
    runningChanges.delete(change);
    for (const shown of getAffected()) {
      shown.changeCount++;
      shown.isOutdated ||= !successPage || shown.page !== successPage;
    }
    scheduleRefresh();
  };
}
export const refreshPaths = (paths: readonly string[]) => beginChange(paths)();
/** Reloads all pages but the paying one, since a payment can change orders, cars, memberships and more. */
export function refreshAllPages(exceptPage?: Pane) {
  for (const shown of shownData) if (shown.page !== exceptPage) shown.isOutdated = true;
  scheduleRefresh();
}

/** Waits a tick: the page that asked may send events that make others reload anyway. */
const scheduleRefresh = () => setTimeout(refreshOutdated);
function refreshOutdated() {
  if (isPaymentRunning()) return;
  for (const shown of [...shownData].filter(({ isOutdated }) => isOutdated)) {
    if (shown.onlyWhenShown && shown.page?.shown === false || [...runningChanges].some(({ paths }) => isAffected(paths, shown))) continue;
    shown.isOutdated = false;
    void shown.refresh();
  }
}
listenTo('online', refreshOutdated);
watch(isPaymentRunning, refreshOutdated);
/** The connection works again: reload what is outdated. */
export const refreshAfterReconnect = () => { if ([...shownData].some(({ isOutdated }) => isOutdated)) scheduleRefresh(); };

/**
 * A change whose reply was lost: tapped again it keeps its id, so the host returns the first reply instead of repeating the change. Forgotten
 * once the page has reloaded.
 */
interface LostChange { path: string; sentFields: string; id: string; firstSentAt: number; changedPaths: readonly string[] }
const lostChanges = new WeakMap<Pane, Set<LostChange>>();
const lostChangesOf = (page: Pane) => {
  const changesOfPage = lostChanges.get(page) ?? new Set();
  lostChanges.set(page, changesOfPage);
  return changesOfPage;
};

/** Id and first time for a change's request, and a function to call when it ends. Only the newest lost changes of a path are remembered. */
export function prepareChange(page: Pane, path: string, sentFields: string, changedPaths: readonly string[]) {
  const changesOfPage = lostChangesOf(page);
  const changesOfPath = [...changesOfPage].filter(lostChange => lostChange.path === path);
  const repeated = changesOfPath.find(lostChange => lostChange.sentFields === sentFields);
  const lostChange = repeated ?? { path, sentFields, id: newId(), firstSentAt: Date.now(), changedPaths };
  return {
    requestOptions: { id: lostChange.id, firstSentAt: repeated?.firstSentAt },
    finish(isLost?: boolean) {
      for (const old of repeated ? [repeated] : changesOfPath) changesOfPage.delete(old);
      if (isLost) changesOfPage.add(lostChange);
    },
  };
}

/** Forgets lost changes: the user was told to check first, so another tap is a new request. */
export function forgetLostChanges({ page } = getPageContext()) { if (page) lostChanges.delete(page); }

/**
 * Records the server paths that a page shows and calls `refresh` when their data changes. `loadSilently` is for use in `refresh`; it gives
 * `undefined` unless all requests succeed.
 */
export function useAutoRefresh(refresh: () => unknown, { canShow = () => true, onlyWhenShown, emptyReply }: { canShow?: (reply: never) => boolean; onlyWhenShown?: boolean; emptyReply?: unknown } = {}) {
  const pageContext = getPageContext(), isList = emptyReply !== undefined;
  const shown: ShownData = { page: pageContext.page, paths: new Set(), refresh, onlyWhenShown, isOutdated: false, changeCount: 0 };
  shownData.add(shown);
  if (onlyWhenShown) watch(() => pageContext.page?.shown, refreshOutdated);
  onScopeDispose(() => shownData.delete(shown));

  async function runLoad<Reply>(load: () => Promise<Reply>, context: typeof pageContext, dataLoad: LoadContext, isNextPage = false) {
    const earlierLost = pageContext.page && !isNextPage ? [...lostChangesOf(pageContext.page)] : [];
    shown.isOutdated &&= isNextPage;
    const rawReply = await runInContext({ ...context, dataLoad }, load);
    // A success may come without data, or with an empty text instead.
    const isEmptySuccess = !rawReply && !dataLoad.outcome && shown.paths.size > 0;
    const reply = isEmptySuccess ? emptyReply as Reply : rawReply || undefined;
    if (dataLoad.outcome || !reply || !canShow(reply as never)) return { reply };
    for (const lostChange of earlierLost) if (lostChange.changedPaths.some(path => shown.paths.has(path))) lostChangesOf(pageContext.page!).delete(lostChange);
    return { reply, isOk: true };
  }

  return {
    loadVisibly: async <Reply>(load: () => Promise<Reply>, isNextPage?: boolean) => (await runLoad(load, getPageContext(), { paths: shown.paths, isList }, isNextPage)).reply,
    async loadSilently<Reply>(load: () => Promise<Reply>) {
      const dataLoad: LoadContext = { paths: shown.paths, isList, isBackground: true }, { changeCount } = shown;
      const { reply, isOk } = await runLoad(load, { ...pageContext, userHasLeft: true }, dataLoad);
      const mayBeOutdated = changeCount !== shown.changeCount;
      if (mayBeOutdated) scheduleRefresh();
      shown.isOutdated ||= mayBeOutdated || dataLoad.outcome === 'silent';
      return isOk && !mayBeOutdated ? reply : undefined;
    },
  };
}

/** Compares by JSON, so that an equal reply causes no redraw. */
export const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);
