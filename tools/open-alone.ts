import { defineComponent, h } from 'vue';
import { type Permission, phone } from '@/engine/phone';
import { store } from '@/engine/store';
import { openWin, type PageName, resetWindows } from '@/engine/windows';
import type { Example } from '@/screens/example-types';
import { getExample, openExample } from '@/screens/examples';
import { pages } from '@/screens/pages';
import type { Session } from '@/widget/requests';
import { reloadOnReturn } from '@/widget/script/come-back';
import { DashcamService } from '@/widget/script/dashcam';
import { areOtherPagesLoaded, useRootServices } from '@/widget/script/root';
import { saveSession } from '@/widget/script/session';

reloadOnReturn();

/** Empty start page, so that only the tested page is on screen. */
const emptyRoot = defineComponent({
  setup(_, { expose }) {
    expose(useRootServices());
    return () => h(DashcamService);
  },
});

const STARTUP_KEYS = ['one', 'isagree', 'cameraX', 'locationX', 'storageX', 'photosX'];

const ALL_GRANTED: Record<Permission, boolean> = {
  camera: true,
  location: true,
  phone: true,
  storage: true,
  photos: true,
  microphone: true,
};

/** Opens a page with its example, overridden by `overrides`, as the user that the example names. */
export function openAlone(page: PageName, overrides: Example, userOf: (account: string) => Session) {
  const { as = 'owner' } = { ...getExample(page), ...overrides };
  for (const key of STARTUP_KEYS) store.set(key, 1);
  // Keeps permissions that were set before.
  phone.permissions = { ...ALL_GRANTED, ...phone.permissions };
  if (as !== 'guest') saveSession(userOf(as));
  if (as === 'merchant') store.set('bus_guid', 'shop-1');
  areOtherPagesLoaded.value = true;
  const availablePages = { ...pages, 'pay-desk': () => import('@/panel/pay-desk.vue') };
  resetWindows(page === 'index' ? availablePages : { ...availablePages, index: async () => ({ default: emptyRoot }) });
  openWin({ name: 'root', page: 'index', enter: 'none' });
  if (page !== 'index') openExample(page, overrides);
}
