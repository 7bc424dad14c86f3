import { onScopeDispose, watch } from 'vue';
import { asker } from '@/engine/asker';
import { listenTo } from '@/engine/events';
import { newId } from '@/engine/http';
import { type Reading, workAs } from '@/engine/late';
import type { Pane } from '@/engine/windows';
import { isPaying } from './paying';

/**
 * A request that changes something names the paths whose answers it touches. Every open page that shows one of them reads it again,
 * however it ended, and the user notices only what has changed. After a success the page that has asked shows by itself what has come of it.
 */
interface Shown {
  page?: Pane;
  paths: Set<string>;
  again: () => unknown;
  /** It takes several requests, so a hidden frame reads it only once it is shown. */
  isLong?: boolean;
  /** Something has changed since it was last asked for. It is read as soon as nobody pays, and the line is up. */
  isOld: boolean;
  /** Counts the changes that have begun or ended. An answer that was under way meanwhile may be from before. */
  changes: number;
}
const open = new Set<Shown>();
/** What these changes touch is not read before they have ended. */
const underWay = new Set<{ paths: readonly string[] }>();
const touches = (paths: readonly string[], shown: Shown) => paths.some(path => shown.paths.has(path));

/** A change goes out. What this returns is to be called once it has ended, with the page that shows its success by itself. */
export function changing(paths: readonly string[]) {
  const change = { paths };
  const touched = () => [...open].filter(shown => touches(paths, shown));
  underWay.add(change);
  for (const shown of touched()) shown.changes++;
  return (done?: Pane) => {
    underWay.delete(change);
    for (const shown of touched()) {
      shown.changes++;
      shown.isOld ||= !done || shown.page !== done;
    }
    readSoon();
  };
}
export const readAgain = (paths: readonly string[]) => changing(paths)();
/** Money has moved, and with it orders, cars, memberships and whatever else was bought: all pages but the one that has paid read again. */
export function readAllAgain(payer?: Pane) {
  for (const shown of open) if (shown.page !== payer) shown.isOld = true;
  readSoon();
}

/** First the page that has asked hears of it, and tells others, which may then read by themselves. */
const readSoon = () => setTimeout(readOld);
function readOld() {
  if (isPaying()) return;
  for (const shown of [...open].filter(({ isOld }) => isOld)) {
    if (shown.isLong && shown.page?.shown === false || [...underWay].some(({ paths }) => touches(paths, shown))) continue;
    shown.isOld = false;
    void shown.again();
  }
}
listenTo('online', readOld);
watch(isPaying, readOld);
/** A request was answered: what was still to be read can be. */
export const lineIsUp = () => { if ([...open].some(({ isOld }) => isOld)) readSoon(); };

/**
 * A change whose answer was lost on its way. Tapped again on the same page it is the same request, and gets the first answer from the host.
 * That ends once the page shows what the server has: a switch turned there and back is a new wish.
 */
interface Wish { path: string; about: string; id: string; first: number; changed: readonly string[] }
const wishes = new WeakMap<Pane, Set<Wish>>();
const wishesOf = (page: Pane) => {
  const own = wishes.get(page) ?? new Set();
  wishes.set(page, own);
  return own;
};

/** What the request for a change goes out with, and what to tell when it has ended. The newest wish for a path counts, or several that were lost side by side. */
export function wishFor(page: Pane, path: string, about: string, changed: readonly string[]) {
  const own = wishesOf(page);
  const before = [...own].filter(wish => wish.path === path);
  const same = before.find(wish => wish.about === about);
  const wish = same ?? { path, about, id: newId(), first: Date.now(), changed };
  return {
    again: { id: wish.id, first: same?.first },
    ended(isLost?: boolean) {
      for (const old of same ? [same] : before) own.delete(old);
      if (isLost) own.add(wish);
    },
  };
}

/** The user has been told to look first whether it was done: another tap on this page is a new wish. */
export function forgetWishes({ page } = asker()) { if (page) wishes.delete(page); }

/**
 * Notes what a page asks for what it shows. `again` reads the same once more, with `look`.
 * When the servers grant all and still give nothing, both settle with `nothing`.
 * `read` runs what asks, perhaps for more than before; `look` does so without any sign of it, and settles with nothing unless the servers grant all.
 */
export function useReading(again: () => unknown, { shows = () => true, isLong, nothing }: { shows?: (answer: never) => boolean; isLong?: boolean; nothing?: unknown } = {}) {
  const own = asker(), isList = nothing !== undefined;
  const shown: Shown = { page: own.page, paths: new Set(), again, isLong, isOld: false, changes: 0 };
  open.add(shown);
  if (isLong) watch(() => own.page?.shown, readOld);
  onScopeDispose(() => open.delete(shown));

  async function ask<Answer>(what: () => Promise<Answer>, work: typeof own, reading: Reading, isMore = false) {
    const before = own.page && !isMore ? [...wishesOf(own.page)] : [];
    shown.isOld &&= isMore;
    // A yes may come without what was asked for, or with an empty text in its place.
    const answer = await workAs({ ...work, reading }, what) || (reading.outcome || !shown.paths.size ? undefined : nothing as Answer);
    if (reading.outcome || !answer || !shows(answer as never)) return { answer };
    for (const wish of before) if (wish.changed.some(path => shown.paths.has(path))) wishesOf(own.page!).delete(wish);
    return { answer, isGranted: true };
  }

  return {
    read: async <Answer>(what: () => Promise<Answer>, isMore?: boolean) => (await ask(what, asker(), { paths: shown.paths, isList }, isMore)).answer,
    async look<Answer>(what: () => Promise<Answer>) {
      const reading: Reading = { paths: shown.paths, isList, isQuiet: true }, { changes } = shown;
      const { answer, isGranted } = await ask(what, { ...own, isLate: true }, reading);
      const mayBeOld = changes !== shown.changes;
      if (mayBeOld) readSoon();
      shown.isOld ||= mayBeOld || reading.outcome === 'silent';
      return isGranted && !mayBeOld ? answer : undefined;
    },
  };
}

/** Nothing moves on screen for an answer that says the same as before. */
export const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);
