import { computed, effectScope, reactive, ref, shallowReactive, shallowRef, watch } from 'vue';
import { isPageOpen, type Pane, type Win, windows } from './open-windows';
import {
  checkPageContext,
  getPageContext,
  getRawContext,
  type PageContext,
  runInContext,
  hasUserLeft,
} from './page-context';

export interface Dialog {
  id: number;
  kind: 'dialog' | 'sheet' | 'web' | 'app';
  title?: string;
  text?: string;
  buttons: string[];
  /** Web pages of a web dialog, shown as tabs. */
  pages?: { title: string; url: string }[];
  /** Only a button closes the dialog. */
  mustAnswer?: boolean;
  answer: (button: number) => void;
  /** The window whose page has opened the dialog. */
  win?: Win;
}
interface DialogOptions extends Omit<Dialog, 'id' | 'answer' | 'win'> {
  /** Opens at once, also if the user is in another window. For the phone's own questions, and news that comes once. */
  evenIfCovered?: boolean;
}

const decliningLabels = [
  '取消',
  '退出',
  '知道了',
  '不了',
  '不同意',
  '暂不同意',
  '不允许',
  '暂不添加',
  '再想想',
] as const;
type DecliningLabel = (typeof decliningLabels)[number];
export const isDeclining = (label: string) => (decliningLabels as readonly string[]).includes(label);
/**
 * Labels of a dialog's buttons. If there are several, one of them declines: it is shown at the left, wherever it is
 * listed, and the first of the others at the right. A new word for declining belongs in `decliningLabels`.
 */
export type DialogButtons =
  | [string]
  | [string, DecliningLabel]
  | [DecliningLabel, string]
  | [string, string, DecliningLabel]
  | [string, DecliningLabel, string];

/** No button was chosen: the back key, a tap outside, or the sheet's own cancel. */
export const DISMISSED = -1;

const dialogQueue = shallowReactive<Dialog[]>([]);
/** The open dialog; others wait their turn. */
export const dialog = computed(() => dialogQueue[0]);

/** A background refresh shows no message and doesn't touch the loader. */
const isBackgroundLoad = () => getPageContext().dataLoad?.isBackground;

/** Whether a page of this window waits for the answer to a question. */
export const isAsking = (win?: Win) =>
  dialogQueue.some(
    ({ win: askingWin, kind, buttons }) => askingWin === win && (kind !== 'dialog' || buttons.length > 1),
  );

/** Resolves once the window is on top, or closed. */
const waitForWindow = (win: Win) =>
  new Promise<void>(resolve => {
    const scope = effectScope(true);
    scope.run(() =>
      watch(
        () => windows.at(-1) === win || !isPageOpen(win),
        () => {
          scope.stop();
          resolve();
        },
      ),
    );
  });

let lastId = 0;
/**
 * A dialog that no tap has started waits until the user comes to its window, but not that of the start page, which also
 * speaks for the app.
 */
async function openDialog({ evenIfCovered, ...options }: DialogOptions) {
  if (isBackgroundLoad()) return DISMISSED;
  markReplyAsReported();
  const { win, startedByTap } = getPageContext();
  if (win && !startedByTap && !evenIfCovered && isPageOpen(win) && ![windows[0], windows.at(-1)].includes(win)) {
    await waitForWindow(win);
    if (!isPageOpen(win)) return DISMISSED;
  }
  return new Promise<number>(resolve => dialogQueue.push({ ...options, id: ++lastId, answer: resolve, win }));
}

/** Toasts and dialogs call it. A page that shows the result of a reply in another way calls it too. */
export function markReplyAsReported() {
  const { reply } = getRawContext();
  if (reply) reply.isReported = true;
}
/** Shows a toast once the page has dealt with the reply, unless it has reported it or shows this text. */
export function showToastUnlessReported(text: string, position?: Toast['position']) {
  const context = getPageContext();
  const { reply } = getRawContext();
  setTimeout(() => {
    const element = document.getElementById(`window-${context.win?.id}`) ?? document.querySelector('main');
    const isReported = reply?.isReported || element?.textContent.includes(text);
    // Repeating a toast keeps it on screen longer.
    if (!text || (isReported && toast.value?.text !== text)) return;
    if (reply) reply.isReported = true;
    runInContext(context, () => showToast(text, position));
  });
}

export function answerDialog(button: number) {
  dialogQueue.shift()?.answer(button);
}

/** Closes the dialog without an answer, unless it must be answered. False when no dialog shows. */
export function dismissDialog() {
  if (!dialog.value) return false;
  if (!dialog.value.mustAnswer) answerDialog(DISMISSED);
  return true;
}

/** Resolves when closed. */
export const showAlert = async (text: string, title = '', button = '确定') => {
  await openDialog({ kind: 'dialog', title, text, buttons: [button] });
};

/**
 * Shows a dialog with buttons. Resolves with the index of the chosen one, 0 for the first (确定 by default), or with
 * `DISMISSED`.
 */
export const chooseButton = (
  text: string,
  {
    title = '',
    buttons = ['确定', '取消'],
    evenIfCovered,
  }: { title?: string; buttons?: DialogButtons } & Pick<DialogOptions, 'evenIfCovered'> = {},
) => openDialog({ kind: 'dialog', title, text, buttons, evenIfCovered });

/**
 * Action sheet at the bottom; resolves with the chosen index or `DISMISSED`. If the user has left the page, the sheet
 * doesn't open.
 */
export const chooseAction = async (buttons: string[], title = '') =>
  hasUserLeft() ? DISMISSED : openDialog({ kind: 'sheet', title, buttons });

/** Dialog with web pages and buttons. Only a button closes it. */
export const showWebPagesDialog = (pages: NonNullable<Dialog['pages']>, title: string, buttons: DialogButtons) =>
  openDialog({ kind: 'web', title, pages, buttons, mustAnswer: true });

/** Stands in for another app, such as WeChat: shows what it was asked for and lets the user choose the result. */
export const showSimulatedApp = (title: string, text: string, buttons: string[]) =>
  openDialog({ kind: 'app', title, text, buttons });

export interface Toast {
  text: string;
  position: 'bottom' | 'middle';
  ms: number;
  /** Lets the previous toast finish: a failed reload must not hide the success message before it. */
  waitsForPrevious?: true;
}
const toasts = shallowReactive<Toast[]>([]);
/** Several toasts show one after the other. */
export const toast = computed(() => toasts[0]);

/** Shortest time that a toast shows while others wait. */
const MIN_TOAST_MS = 700;
let shownSince = 0;
let toastTimer: ReturnType<typeof setTimeout> | undefined;

/**
 * Shows a short message. Repeating the same text keeps it on screen longer. Without a text, such as a reply's missing
 * `msg`, nothing shows.
 */
export function showToast(
  text: string,
  position: Toast['position'] = 'bottom',
  ms = Math.max(2000, 200 * text.length),
) {
  if (!text || isBackgroundLoad()) return;
  checkPageContext(`The toast ${text} shows`);
  markReplyAsReported();
  if (toasts.at(-1)?.text !== text)
    toasts.push({ text, position, ms, ...(getPageContext().dataLoad && { waitsForPrevious: true }) });
  if (toasts.length === 1) shownSince = Date.now();
  scheduleNextToast();
}
function scheduleNextToast() {
  clearTimeout(toastTimer);
  const [shown, next] = toasts;
  if (!shown) return;
  const ms = next && !next.waitsForPrevious ? Math.min(shown.ms, MIN_TOAST_MS) : shown.ms;
  // Caps the time in case the clock was set back.
  toastTimer = setTimeout(
    () => {
      toasts.shift();
      shownSince = Date.now();
      scheduleNextToast();
    },
    Math.min(shownSince + ms - Date.now(), ms),
  );
}

const isProgressOn = ref(false);
/** The page that shows the loader, and its `restartCount` at that time. */
const progressOwner = shallowRef<{ page: Pane; load: number; win?: Win }>();
const isOwnerOnTop = ({ page, load, win }: { page: Pane; load: number; win?: Win }) =>
  isPageOpen(page) && page.restartCount === load && win === windows.at(-1);
/** The app's only loader. It blocks taps, shows only over its own window and disappears with its page. */
export const progress = reactive({
  shown: computed({
    get: () => isProgressOn.value && (!progressOwner.value || isOwnerOnTop(progressOwner.value)),
    set(shown) {
      isProgressOn.value = shown;
      progressOwner.value = undefined;
    },
  }),
  title: '',
  text: '',
});
export function showProgress(title: string, text = '') {
  if (isBackgroundLoad()) return;
  Object.assign(progress, { shown: true, title, text });
  const { page, win } = getPageContext();
  progressOwner.value = page && { page, load: page.restartCount, win };
}
export const hideProgress = () => {
  if (!isBackgroundLoad()) progress.shown = false;
};
/** Pages with a tap that waits for its reply, one entry per tap. Closed pages don't count. */
const pendingTaps: Pick<PageContext, 'win' | 'page'>[] = [];
/** Keeps the loader for this tap while other requests end. Returns a function to release it. */
function holdProgress(tap: (typeof pendingTaps)[number]) {
  if (isBackgroundLoad()) return () => {};
  pendingTaps.push(tap);
  return () => {
    pendingTaps.splice(pendingTaps.indexOf(tap), 1);
  };
}
const hasPendingTap = (win?: Win) =>
  pendingTaps.some(({ win: tapWin, page }) => tapWin === win && (!page || isPageOpen(page)));
/** Hides this window's loader if no tap waits. */
function hideProgressUnlessHeld(win?: Win) {
  if ((!progressOwner.value || progressOwner.value.win === win) && !hasPendingTap(win)) hideProgress();
}
/** Shows the loader until the returned function is called. While it `isHeld`, other requests that end don't hide it. */
export function beginProgress(title: string, isHeld = true) {
  const context = getPageContext();
  showProgress(title, '请稍候');
  const releaseProgress = isHeld ? holdProgress(context) : undefined;
  return () => {
    releaseProgress?.();
    // A closed page's loader is gone already; don't hide another one.
    if (!context.page || isPageOpen(context.page)) hideProgressUnlessHeld(context.win);
  };
}

/** The app was exited: only its icon shows, and a tap restarts the app. */
export const isAppClosed = ref(false);

/** Removes dialogs, toasts and the loader, and opens an exited app again. */
export function clearOverlays() {
  dialogQueue.splice(0);
  toasts.splice(0);
  clearTimeout(toastTimer);
  hideProgress();
  isAppClosed.value = false;
}
