import type { Pane, Win } from './windows';

/**
 * The page that the running code belongs to: once the user has left it, a late answer opens no window. The context is lost after `setTimeout`
 * and `import()`; there, check yourself whether the page is still open.
 */
export interface PageContext {
  win?: Win;
  page?: Pane;
  userHasLeft: boolean;
  /** Started by a tap, which waits for the answer. */
  startedByTap: boolean;
  dataLoad?: LoadContext;
}
/** One load of a page's data. */
export interface LoadContext {
  /** Server paths requested so far. */
  paths: Set<string>;
  /** Background refresh: shows no loader, no message and opens no window. */
  isBackground?: boolean;
  /** The data is a list and may be empty. */
  isList?: boolean;
  /** The worst result so far. */
  outcome?: 'refused' | 'silent';
}
const tapContext: PageContext = { userHasLeft: false, startedByTap: true };
let currentContext = tapContext;

export const userHasLeft = () => currentContext.userHasLeft;
export const getRawContext = () => currentContext;

export function setTappedPage(page: Pane) { tapContext.page = page; }

/** Runs code in this page's context. */
export const runForPage = <Result>(win: Win, page: Pane, run: () => Result, startedByTap = false) => runInContext({ win, page, userHasLeft: false, startedByTap }, run);

export function runInContext<Result>(context: PageContext, run: () => Result) {
  const previous = currentContext;
  currentContext = context;
  try { return run(); } finally { currentContext = previous; }
}

/** Code after an answer keeps its page context for this many `await`s. They all run before the next tap. */
const MAX_AWAITS = 20;
/** Resolves after the page's immediate reaction to an answer. */
export async function waitForReaction() { for (let i = 0; i < MAX_AWAITS; i++) await undefined; }
/** Restores the page context for code after an answer. */
export async function restoreContext(context: PageContext) {
  currentContext = context;
  await waitForReaction();
  if (currentContext === context) currentContext = tapContext;
}
