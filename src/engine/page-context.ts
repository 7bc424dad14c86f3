import { hasInjectionContext, inject, type InjectionKey, type Ref } from 'vue';
import { isPageOpen, type Pane, type Win, windows } from './open-windows';

/**
 * The page whose code runs now: once the user has left it, a late reply opens no window. The context outlives an
 * `await` of a request, of `keepPageContext` or of `usePage().runTask`. Any other `await` may lose it: check yourself
 * whether the page is still open.
 */
export interface PageContext {
  win?: Win;
  page?: Pane;
  userHasLeft: boolean;
  /** Started by a tap, which waits for the reply. */
  startedByTap: boolean;
  dataLoad?: LoadContext;
}
/** One load of a page's data. */
export interface LoadContext {
  /** Server paths requested so far. */
  paths: Set<string>;
  /** Background refresh: shows no loader, no message and opens no window. */
  isBackground?: boolean;
  /** The page itself shows that there is no data, and offers another try. */
  showsFailure?: boolean;
  /** The data is a list and may be empty. */
  isList?: boolean;
  /** Why the load failed: the server refused, or a reply is missing (`silent`), which is worth another try. */
  outcome?: 'refused' | 'silent';
}

/** Where a component stands. Provided by the engine to all components of a page. */
export interface PageContainer {
  win: Win;
  frame?: Pane;
  /** The page's scroll container, once mounted. */
  scroller: Readonly<Ref<HTMLElement | null>>;
}
export const pageContainerKey: InjectionKey<PageContainer> = Symbol('container of a page');

const tapContext: PageContext = { userHasLeft: false, startedByTap: true };
let currentContext = tapContext;

/** Code that a tap starts belongs to this page. */
export function setTappedPage(page: Pane) {
  tapContext.page = page;
}

/**
 * The context without the corrections of `getPageContext`, for the engine: its page may be missing or closed, and a
 * page's setup may count as tapped.
 */
export const getRawContext = () => currentContext;

/**
 * The page whose code runs now, and whether a tap started it. If the page's frame has closed, it is the window. A
 * page's setup never counts as tapped.
 */
export function getPageContext(): PageContext {
  const container = hasInjectionContext() ? inject(pageContainerKey, undefined) : undefined;
  const { win = windows.at(-1), page, userHasLeft, startedByTap, dataLoad } = currentContext;
  if (container)
    return { win: container.win, page: container.frame ?? container.win, userHasLeft, startedByTap: false, dataLoad };
  return { win, page: isPageOpen(page) ? page : win, userHasLeft, startedByTap, dataLoad };
}

/** Whether the user has left the page whose code runs now. */
export const hasUserLeft = () => currentContext.userHasLeft;

export function runInContext<Result>(context: PageContext, run: () => Result) {
  const previous = currentContext;
  currentContext = context;
  try {
    return run();
  } finally {
    currentContext = previous;
  }
}

export const runForPage = <Result>(win: Win, page: Pane, run: () => Result, startedByTap = false) =>
  runInContext({ win, page, userHasLeft: false, startedByTap }, run);

/** Code after a reply keeps its page context for this many `await`s. They all run before the next tap. */
const MAX_AWAITS = 20;
/** Resolves once the page has done all that it does at once after a reply. */
export async function waitForMicrotasks() {
  for (let i = 0; i < MAX_AWAITS; i++) await undefined;
}

/**
 * Returns a function: has the user left the page since? Its window has closed or, after a tap, the user has gone on to
 * another page.
 */
function createLeaveCheck({ win, page, startedByTap }: PageContext) {
  const isOnTop = () =>
    windows.findLast(open => !open.openedByApp) === win &&
    (win === page || Boolean(page?.shown && win?.frames.includes(page)));
  const wasOpen = isPageOpen(win),
    wasOnTop = startedByTap && isOnTop();
  return () => (wasOpen && !isPageOpen(win)) || (wasOnTop && !isOnTop());
}

/** Returns a function that restores the context after an `await`. */
export function createContextRestorer(context: PageContext) {
  const hasLeft = createLeaveCheck(context);
  return () => {
    const restored = { ...context, userHasLeft: context.userHasLeft || hasLeft() };
    currentContext = restored;
    void waitForMicrotasks().then(() => {
      if (currentContext === restored) currentContext = tapContext;
    });
  };
}

/** Waits for `promise` and restores the page context after it. */
export async function keepPageContext<Result>(promise: Promise<Result>) {
  const restoreContext = createContextRestorer(getPageContext());
  const result = await promise;
  restoreContext();
  return result;
}
