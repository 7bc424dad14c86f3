import { createApp } from 'vue';
import { followBrowserBack } from '@/engine/back';
import { startDevice } from '@/engine/device';
import { firstPhone, phone } from '@/engine/phone';
import type { PageName } from '@/engine/windows';
import WindowStack from '@/engine/WindowStack.vue';
import { examples } from '@/screens/examples';
import type { Session } from '@/widget/requests';
import { openAlone } from './alone';
import '@/widget/theme.css';

/** Shows the page that the address names behind `#`, opened with its example. */
localStorage.clear();
Object.assign(phone, firstPhone(), { position: { lat: 30.5728, lng: 104.0668 } });
const accounts = await (await fetch('/standin/accounts')).json() as (Session & { account: string })[];
startDevice();
followBrowserBack();
openAlone(decodeURIComponent(location.hash.slice(1)) as PageName, {}, name => accounts.find(({ account }) => account === name)!);
createApp(WindowStack).mount('#app');
addEventListener('hashchange', () => location.reload());

/** The gallery asks for the list. */
Object.assign(globalThis, { pagesByPart: Object.fromEntries(Object.entries(examples).map(([part, pages]) => [part, Object.keys(pages)])) });
