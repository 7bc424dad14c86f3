import userEvent from '@testing-library/user-event';
import { render, screen } from '@testing-library/vue';
import AppScreen from '@/engine/AppScreen.vue';
import type { PageName } from '@/engine/windows';
import type { Example } from '@/screens/example-types';
import { type DemoAccountName, getDemoUser } from '../standin/world';
import { openAlone } from '../tools/open-alone';

/**
 * Starts the app with the stand-ins, and returns the `userEvent` session. A page other than the start page opens with
 * its example, overridden by `overrides`.
 */
export function startApp(page: PageName = 'index', overrides: Example = {}) {
  openAlone(page, overrides, account => getDemoUser(account as DemoAccountName));
  render(AppScreen);
  return userEvent.setup();
}

/** Simulates that the web page in the iframe with the title `frame` has led to another URL. */
export async function simulateNavigation(frame: string, address: string) {
  const page = await screen.findByTitle<HTMLIFrameElement>(frame);
  dispatchEvent(new MessageEvent('message', { data: { webPage: address }, source: page.contentWindow }));
  page.dispatchEvent(new Event('load'));
}
