import type { Pages } from '@/engine/windows';
import { account } from './account/pages';
import { shared } from './shared/pages';
import { shell } from './shell/pages';
import { vehicles } from './vehicles/pages';
import { unwritten } from './unwritten';

const written = {
  'index': () => import('@/widget/index.vue'),
  ...shell,
  ...shared,
  ...vehicles,
  ...account,
};

type Unwritten = typeof unwritten[number];
type Known = Record<keyof typeof written | Unwritten, unknown>;
declare module '@/engine/windows' {
  interface PageNames extends Known {}
}

const notice = () => import('@/widget/UnwrittenPage.vue');

/** Every page by the name that others open it with. */
export const pages: Pages = { ...Object.fromEntries(unwritten.map(name => [name, notice])), ...written };
