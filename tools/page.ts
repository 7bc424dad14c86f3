import { createApp } from 'vue';
import AppScreen from '@/engine/AppScreen.vue';
import { listenForBrowserBack } from '@/engine/back';
import { startDeviceEvents } from '@/engine/device';
import { createDefaultPhone, phone } from '@/engine/phone';
import { store } from '@/engine/store';
import type { PageName } from '@/engine/windows';
import { getExample, examples } from '@/screens/examples';
import type { Session } from '@/widget/requests';
import { findWeakTexts } from './contrast';
import { openAlone } from './open-alone';
import '@/widget/theme.css';

/** Shows the page that the URL names after `#`, with its example: `#index`, or `#index:guest` for a variant. */
if (!('toSorted' in [])) await import('@/polyfills');
localStorage.clear();
const position = { lat: 30.5728, lng: 104.0668 };
Object.assign(phone, createDefaultPhone(), { position });
for (const [key, degrees] of Object.entries(position)) store.set(key, degrees);
const demoUsers = (await (await fetch('/standin/accounts')).json()) as (Session & { account: string })[];
startDeviceEvents();
listenForBrowserBack();
const [page, variant = ''] = decodeURIComponent(location.hash.slice(1)).split(':') as [PageName, string?];
openAlone(page, { ...getExample(page).variants?.[variant] }, name =>
  demoUsers.find(({ account }) => account === name)!,
);
createApp(AppScreen).mount('#app');
addEventListener('hashchange', () => location.reload());

/** Used by `gallery.ts`. */
Object.assign(globalThis, {
  findWeakTexts,
  pagesByPart: Object.fromEntries(
    Object.entries(examples).map(([part, pages]) => [
      part,
      Object.entries(pages).flatMap(([name, { variants }]) => [
        name,
        ...Object.keys(variants ?? {}).map(variant => `${name}:${variant}`),
      ]),
    ]),
  ),
});
