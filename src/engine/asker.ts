import { hasInjectionContext, inject } from 'vue';
import { restoreContext, getRawContext, type PageContext } from './late';
import { pageContainerKey } from './page';
import { createLeaveCheck, type Pane, windows } from './windows';

/** Whether the page is still open, also below another. */
export const isPageOpen = (page?: Pane) => windows.some(win => win === page || win.frames.includes(page!));

/** The page whose code runs now, and whether a tap started it; a page's setup never counts as tapped. */
export function getPageContext(): PageContext {
  const container = hasInjectionContext() ? inject(pageContainerKey, undefined) : undefined;
  const { win = windows.at(-1), page, userHasLeft, startedByTap, dataLoad } = getRawContext();
  if (container) return { win: container.win, page: container.frame ?? container.win, userHasLeft, startedByTap: false, dataLoad };
  return { win, page: isPageOpen(page) ? page : win, userHasLeft, startedByTap, dataLoad };
}

/** Restores the page context after an `await`. A page that was closed before it doesn't count as left. */
export async function keepPageContext<Result>(promise: Promise<Result>) {
  const context = getPageContext();
  const wasOpen = isPageOpen(context.win), hasLeft = createLeaveCheck(context);
  const result = await promise;
  void restoreContext({ ...context, userHasLeft: context.userHasLeft || wasOpen && !isPageOpen(context.win) || hasLeft() });
  return result;
}
