import { cleanup } from '@testing-library/vue';
import { expect, test, vi } from 'vitest';
import { watch } from 'vue';
import { clearDialogs, dialog, progress, toast } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { pressBack } from '@/engine/back';
import { closeToWin, type PageName, windows } from '@/engine/windows';
import { exampleOf, examples } from '@/screens/examples';
import { isUnasked } from '@/widget/script/refusals';
import type { AnyPath } from '@/widget/script/url';
import { type FailureKind, failNow, REASON } from '../standin/failure';
import { startApp } from './phone';

/** Every request that has been sent is answered, and what the answers set off too. */
export async function quiet() {
  const sent = vi.mocked(fetch);
  let seen = -1;
  while (seen !== sent.mock.calls.length) {
    seen = sent.mock.calls.length;
    await Promise.allSettled(sent.mock.results.map(({ value }) => value as Promise<unknown>));
    await new Promise(resolve => setTimeout(resolve, 5));
  }
}

const failures: FailureKind[] = ['silent', 'refused', 'unable', 'empty', 'sparse', 'listless', 'broken', 'garbled'];

/** Sheets, photos and parts of other pages have no ground of their own. */
const isPage = (name: PageName) => !exampleOf(name).frame && exampleOf(name).param === undefined;
/** The pages in the window on top have more than their empty ground. A header alone doesn't count. */
function saysSomething() {
  const [own, ...frames] = document.querySelectorAll(`#window-${windows.at(-1)!.id} .page-scroll`);
  return (frames.length ? frames : [own]).some(page => page?.textContent?.trim() || page?.querySelector('img, input, textarea, canvas, svg, video, web-page'));
}

/** Switches and boxes of which only who sees them knows what they are for. */
const nameless = () => [...document.querySelectorAll(':is([role=switch], [role=radio], [role=checkbox]):not([aria-label], [inert])')].filter(one => !one.textContent.trim()).map(one => one.outerHTML);

/** Toasts pass by themselves. */
const said: string[] = [];
watch(toast, shown => { if (shown) said.push(shown.text); }, { flush: 'sync' });

/** The map's reasons are not meant for users, the dashcams are asked for under every page, a live picture that was left ends a little later, and how fast one sends is set in the background. */
const ASKED_FOR_NOBODY = /^\/(regions|map)\/|^\/cloud\/(user\/(device|mqttClient)|common\/(init|liveWatch)) |"act":"limit"/;
/** The page on screen tells why it was refused what it has asked for, if it has asked at all. Another message may come first. */
async function expectReason() {
  const isForNobody = (url: string, body: string) => isUnasked(url.split('/').slice(-2).join('/') as AnyPath) || ASKED_FOR_NOBODY.test(`${url} ${body}`);
  if (vi.mocked(fetch).mock.calls.every(([url, sent]) => isForNobody(String(url), String(sent?.body)))) return;
  await vi.waitFor(() => expect(`${said.join()} ${document.body.textContent}`).toContain(REASON), 5000);
}

/**
 * Opens every page of a part with its example, once with the servers well and once with each of their failures.
 * `onlyYes` names the pages that take anything but a 200 for a refusal, by what they do then.
 */
export function everyPageStands(part: string, onlyYes: Record<string, PageName[]> = {}) {
  const names = Object.keys(examples[part]!) as PageName[];

  test.each(names)('%s opens', async name => {
    startApp(name);
    await vi.waitFor(() => expect([...document.querySelectorAll('.page-scroll')].at(-1)?.firstElementChild).toBeTruthy());
    await quiet();
    expect(document.querySelector('.page-failed')).toBeNull();
    expect(nameless()).toEqual([]);
    // Whatever was paid above is on screen then.
    const before = progress.shown;
    sendEvent('PAYOK');
    expect(progress.shown).toBe(before);
  });

  test.each(names)('%s shows what the user service gives, whatever number it has', async name => {
    /** What the page says as soon as it opens, if only that there is nothing. */
    async function open() {
      said.splice(0);
      startApp(name);
      await quiet();
      const words = [...said, dialog.value?.text, /点击重试/.exec(document.body.textContent)?.[0], saysSomething() ? undefined : 'blank'].filter(Boolean);
      closeToWin('root');
      cleanup();
      clearDialogs();
      return words;
    }
    const usual = await open();
    failNow({ kind: 'no', path: '/user/' });
    const more = (await open()).filter(words => !usual.includes(words));
    if (Object.values(onlyYes).flat().includes(name)) expect(more).not.toEqual([]);
    else expect(more).toEqual([]);
  });

  test.each(names)('%s stands and can be left when a server fails', async name => {
    for (const kind of failures) {
      const log = vi.spyOn(console, 'error').mockImplementation(() => {});
      // Rows of a list that lack their ids make Vue warn, and nothing else.
      if (kind === 'sparse') vi.spyOn(console, 'warn').mockImplementation(() => {});
      failNow({ kind });
      vi.mocked(fetch).mockClear();
      said.splice(0);
      startApp(name);
      await quiet();
      const faults = log.mock.calls.filter(([, error]) => error instanceof Error);
      expect(faults, kind).toEqual([]);
      expect(document.querySelector('.page-failed'), kind).toBeNull();
      expect(document.body.textContent, kind).not.toMatch(/undefined|NaN/);
      // Whoever waits in vain is told so, by a dialog or in the page, which offers another try.
      if (['silent', 'refused', 'empty', 'listless'].includes(kind) && !dialog.value && isPage(name)) expect(saysSomething(), `${kind}: blank page`).toBe(true);
      if (kind === 'unable') await expectReason();
      // Without its types a long album still loads.
      if (kind !== 'sparse') expect(progress.shown, `${kind}: loader`).toBe(false);
      for (let tries = 0; tries < 9 && (dialog.value || windows.length > 1 || windows[0]!.frames.length); tries++) pressBack();
      // A tab may stay where it is.
      const left = windows.flatMap(win => [win, ...win.frames]).filter(one => exampleOf(name).frame !== 'tab' || one.name !== exampleOf(name).name);
      expect(left.map(one => one.name), `${kind}: way back`).toEqual(['root']);
      closeToWin('root');
      cleanup();
      clearDialogs();
    }
  });
}
