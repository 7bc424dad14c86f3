import { defineComponent } from 'vue';
import { type Permission, phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { openWin, type PageName, startWindows } from '@/engine/windows';
import { type Example, exampleOf, openExample } from '@/screens/examples';
import { pages } from '@/screens/pages';
import type { Session } from '@/widget/requests';
import { useRootServices } from '@/widget/script/root';
import { saveSession } from '@/widget/script/session';

/** The start page without its home, so that only the page in question is on screen. */
const bareRoot = defineComponent({
  setup(_, { expose }) {
    expose(useRootServices());
    return () => undefined;
  },
});

const askedAtStart = ['one', 'isagree', 'cameraX', 'locationX', 'storageX', 'photosX'];

const granted: Record<Permission, boolean> = { camera: true, location: true, phone: true, storage: true, photos: true, microphone: true };

/** Opens a page as its example says, or as is given in its place, for the user whom the example wants. */
export function openAlone(page: PageName, given: Example, userOf: (account: string) => Session) {
  const { as = 'owner' } = { ...exampleOf(page), ...given };
  for (const key of askedAtStart) store.set(key, 1);
  // What somebody has decided before stays so.
  phone.permissions = { ...granted, ...phone.permissions };
  if (as !== 'guest') saveSession(userOf(as));
  if (as === 'merchant') store.set('bus_guid', 'shop-1');
  const known = { ...pages, 'pay-desk': () => import('@/panel/pay-desk.vue') };
  startWindows(page === 'index' ? known : { ...known, index: async () => ({ default: bareRoot }) });
  openWin({ name: 'root', page: 'index', enter: 'none' });
  if (page !== 'index') openExample(page, given);
}
