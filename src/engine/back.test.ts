import { expect, test, vi } from 'vitest';
import { joinWindowNames, waitForText } from '../../tests/actions';
import { startApp } from '../../tests/start-app';
import { openWeb } from '../widget/script/win';
import { listenForBrowserBack } from './back';

/** Chrome's history: the back button skips the entries of a page that has added one since the last press without a tap. */
class ChromeHistory {
  /** Entries with the same `state` object belong to one entry of the app: an iframe has followed links there. */
  private entries = [{ state: null as { value: unknown } | null }];
  private at = 0;
  private isTapped = false;
  private skipsApp = false;
  hasLeftApp = false;
  constructor() {
    addEventListener(
      'click',
      () => {
        this.isTapped = true;
        this.skipsApp = false;
      },
      true,
    );
  }
  get state() {
    return this.entries[this.at]!.state?.value ?? null;
  }
  get length() {
    return this.entries.length;
  }
  private add(state: { value: unknown } | null) {
    this.entries.splice(++this.at, Infinity, { state });
  }
  followLink() {
    this.add(this.entries[this.at]!.state);
  }
  pushState(value: unknown) {
    if (!this.isTapped) this.skipsApp = true;
    this.add({ value });
  }
  replaceState(value: unknown) {
    this.entries[this.at] = { state: { value } };
  }
  go(steps: number) {
    setTimeout(() => {
      const before = this.entries[this.at]!.state;
      this.at = Math.min(this.at + steps, this.length - 1);
      if (this.entries[this.at]!.state !== before) dispatchEvent(new PopStateEvent('popstate'));
    });
  }
  forward() {
    this.go(1);
  }
  pressBackButton() {
    this.isTapped = false;
    if (this.skipsApp || this.at === 0) this.hasLeftApp = true;
    else this.go(-1);
  }
}

test('the back button closes a web page in which the user has followed a link, and then the window below', async () => {
  const browser = new ChromeHistory();
  vi.stubGlobal('history', browser);
  // A closing window slides out first.
  vi.stubGlobal('requestAnimationFrame', (callback: () => void) => setTimeout(callback, 50));
  listenForBrowserBack();
  const user = startApp('user-my-addr');
  await user.click(await waitForText('添加新地址'));
  openWeb('规则', 'https://company.example/rules');
  await vi.waitUntil(() => document.querySelector('web-page'));
  browser.followLink();
  for (const openWindows of ['root userMyAddr userMyAddrAdd web', 'root userMyAddr userMyAddrAdd', 'root userMyAddr']) {
    browser.pressBackButton();
    await new Promise(resolve => setTimeout(resolve, 300));
    expect([joinWindowNames(), browser.hasLeftApp]).toEqual([openWindows, false]);
  }
});
