import { createApp } from 'vue';
import { followBrowserBack } from '@/engine/back';
import { startDevice } from '@/engine/device';
import { firstPhone, phone } from '@/engine/phone';
import { store } from '@/engine/store';
import type { PageName } from '@/engine/windows';
import WindowStack from '@/engine/WindowStack.vue';
import { exampleOf, examples } from '@/screens/examples';
import type { Session } from '@/widget/requests';
import { openAlone } from './alone';
import { unreadableTexts } from './unreadable';
import '@/widget/theme.css';

/** Shows the page that the address names behind `#`, opened with its example: `#index`, or `#index:guest` for one of its further pictures. */
if (!('toSorted' in [])) await import('@/older-browsers');
localStorage.clear();
const position = { lat: 30.5728, lng: 104.0668 };
Object.assign(phone, firstPhone(), { position });
for (const [key, degrees] of Object.entries(position)) store.set(key, degrees);
const accounts = await (await fetch('/standin/accounts')).json() as (Session & { account: string })[];
startDevice();
followBrowserBack();
const [page, picture = ''] = decodeURIComponent(location.hash.slice(1)).split(':') as [PageName, string?];
openAlone(page, { ...exampleOf(page).more?.[picture] }, name => accounts.find(({ account }) => account === name)!);
createApp(WindowStack).mount('#app');
addEventListener('hashchange', () => location.reload());

/** What the gallery asks for. */
Object.assign(globalThis, { unreadableTexts, pagesByPart: Object.fromEntries(Object.entries(examples).map(([part, pages]) => [part,
  Object.entries(pages).flatMap(([name, { more }]) => [name, ...Object.keys(more ?? {}).map(picture => `${name}:${picture}`)])])) });
