import { type Browser, type BrowserContextOptions, chromium, type Locator, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, inject } from 'vitest';
import type { Account } from '../../standin/world';
import { browserArgs, needBrowser } from '../../tools/browser.mjs';

/** The machine under the name that another device has for it. Over plain http a browser gives such pages less than those of localhost. */
const NETWORK_NAME = 'mirelo.test';
export const inNetwork = () => inject('address').replace('localhost', NETWORK_NAME);

let browser: Browser;
let complaints: string[] = [];

// The bars are there as on a computer. On a phone they lie over the page.
beforeAll(async () => { browser = await chromium.launch({ executablePath: needBrowser(), ignoreDefaultArgs: ['--hide-scrollbars'], args: [...browserArgs, '--no-proxy-server', `--host-resolver-rules=MAP ${NETWORK_NAME} 127.0.0.1`] }); });
afterAll(() => browser.close());
afterEach(async () => {
  for (const context of browser.contexts()) await context.close();
  await tell('reset');
  const heard = complaints;
  complaints = [];
  expect(heard).toEqual([]);
});

/** Tells the stand-in servers something, or asks them. */
export async function tell<Answer>(what: string, words?: object) {
  const answer = await fetch(`${inject('address')}/standin/${what}`, { method: words || what === 'reset' ? 'POST' : 'GET', body: words && JSON.stringify(words) });
  return await answer.json() as Answer;
}

/** From now on answers to this path are lost on their way, of which the browser complains: for longer, or each once. */
export async function loseAnswers(page: Page, path: string, kind: 'lost' | 'cut' = 'lost') {
  page.removeAllListeners('console');
  await tell('failure', { kind, path });
}

const keep = (key: string, value: unknown) => localStorage.setItem(`store/${key}`, JSON.stringify(value));

interface Start {
  /** The first start of all, with the intro and the questions. */
  first?: boolean;
  /** Who is logged in. */
  as?: Account;
  /** The network will go: the built files are kept on the phone, and requests that fail are no errors. */
  outage?: boolean;
  phone?: BrowserContextOptions;
  /** Another way to the host. */
  at?: string;
}

/** Opens the built app on a phone of its own. Errors that it logs fail the test. */
export async function openApp({ first = false, as, outage = false, phone, at = inject('address') }: Start = {}): Promise<Page> {
  const context = await browser.newContext({
    // What is kept for outages would only cost time elsewhere.
    serviceWorkers: outage ? 'allow' : 'block', viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true, geolocation: { latitude: 30.5728, longitude: 104.0668 }, permissions: ['geolocation', 'clipboard-read', 'clipboard-write'], ...phone,
  });
  const page = await context.newPage();
  page.on('pageerror', error => complaints.push(error.message));
  page.on('console', message => { if (message.type() === 'error' && !outage) complaints.push(message.text()); });
  await page.goto(at);
  if (!first) {
    const kept: Record<string, unknown> = { one: 1, isagree: 1, cameraX: 1, locationX: 1, storageX: 1, photosX: 1 };
    if (as) {
      const user = (await tell<Record<string, string>[]>('accounts')).find(({ account }) => account === as)!;
      Object.assign(kept, { userGuid: user.guid, userTel: user.tel, userName: user.name, userHeader: user.header, shareCode: user.share_code, user_token: user.token });
    }
    for (const [key, value] of Object.entries(kept)) await page.evaluate(`(${keep})(${JSON.stringify(key)}, ${JSON.stringify(value)})`);
    await page.reload();
  }
  return page;
}

/** No window moves any more. Playwright only knows so for the app's own page, not for the web pages in its frames. */
export const atRest = (page: Page) => page.locator('.screen-rests').waitFor({ state: 'detached' });

/** A finger moves over the element, from the right to the left, and what it set off comes to rest. */
export async function swipeLeft(locator: Locator) {
  await locator.evaluate(element => {
    const touch = (type: string, clientX: number) => {
      const finger = new Touch({ identifier: 1, target: element, clientX, clientY: 400 });
      element.dispatchEvent(new TouchEvent(type, { bubbles: true, cancelable: true, touches: type === 'touchend' ? [] : [finger], changedTouches: [finger] }));
    };
    touch('touchstart', 320);
    touch('touchmove', 180);
    touch('touchmove', 20);
    touch('touchend', 20);
  });
  await locator.page().waitForTimeout(600);
}
