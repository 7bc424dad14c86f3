import { onScopeDispose, watch } from 'vue';
import { asker } from '@/engine/asker';
import { listenTo } from '@/engine/events';
import { newId } from '@/engine/http';
import { type Reading, workAs } from '@/engine/late';
import type { Pane } from '@/engine/windows';
import { isPaying } from './paying';

/**
 * A request that changes something names the paths whose answers it touches. When it gets no answer or a refusal, nobody can tell
 * what these hold now: every open page that shows one of them reads it again, and the user notices only what has changed.
 */
interface Shown { paths: Set<string>; again: () => unknown }
const open = new Set<Shown>();
/** These are still to be read again: a payment runs, or the line is down. */
const old = new Set<Shown>();

export function readAgain(changed: readonly string[]) {
  for (const shown of open) if (changed.some(path => shown.paths.has(path))) old.add(shown);
  // First the page that has asked hears of it.
  setTimeout(readOld);
}

function readOld() {
  if (isPaying()) return;
  const now = [...old];
  old.clear();
  for (const { again } of now) void again();
}
listenTo('online', readOld);
watch(isPaying, readOld);
/** A request was answered: what was still to be read can be. */
export const lineIsUp = () => { if (old.size) setTimeout(readOld); };

/**
 * A change whose answer was lost on its way. Tapped again on the same page it is the same request, and gets the first answer from the host.
 * That ends once the page shows what the server has: a switch turned there and back is a new wish.
 */
interface Wish { path: string; about: string; id: string; changed: readonly string[] }
const wishes = new WeakMap<Pane, Set<Wish>>();
const wishesOf = (page: Pane) => {
  const own = wishes.get(page) ?? new Set();
  wishes.set(page, own);
  return own;
};

/** The id for a change, and what to tell when it has ended. The newest wish for a path counts. */
export function wishFor(page: Pane, path: string, about: string, changed: readonly string[]) {
  const own = wishesOf(page);
  const before = [...own].find(wish => wish.path === path);
  const wish = before?.about === about ? before : { path, about, id: newId(), changed };
  return {
    id: wish.id,
    ended(isLost?: boolean) {
      if (before) own.delete(before);
      if (isLost) own.add(wish);
    },
  };
}

/** The user has been told to look first whether it was done: another tap on this page is a new wish. */
export function forgetWishes({ page } = asker()) { if (page) wishes.delete(page); }

/**
 * Notes what a page asks for what it shows. `again` reads the same once more, with `look`.
 * `read` runs what asks; `look` does so without any sign of it, and settles with nothing unless the servers grant all.
 */
export function useReading(again: () => unknown, shows: (answer: never) => boolean = () => true) {
  const own = asker();
  const shown: Shown = { paths: new Set(), again };
  open.add(shown);
  onScopeDispose(() => { for (const list of [open, old]) list.delete(shown); });

  async function ask<Answer>(what: () => Promise<Answer>, work: typeof own, reading: Reading) {
    const before = own.page ? [...wishesOf(own.page)] : [];
    const answer = await workAs({ ...work, reading }, what);
    if (reading.outcome || !answer || !shows(answer as never)) return { answer };
    for (const wish of before) if (wish.changed.some(path => shown.paths.has(path))) wishesOf(own.page!).delete(wish);
    return { answer, isGranted: true };
  }

  return {
    read: async <Answer>(what: () => Promise<Answer>) => (await ask(what, asker(), { paths: shown.paths })).answer,
    async look<Answer>(what: () => Promise<Answer>) {
      const reading: Reading = { paths: shown.paths, isQuiet: true };
      const { answer, isGranted } = await ask(what, { ...own, isLate: true }, reading);
      if (reading.outcome === 'silent' && open.has(shown)) old.add(shown);
      return isGranted ? answer : undefined;
    },
  };
}

/** Nothing moves on screen for an answer that says the same as before. */
export const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);
