import { shell } from './shell/pages';

/** Every page by the name that others open it with. */
export const pages = {
  'index': () => import('@/widget/index.vue'),
  ...shell,
};

type Known = Record<keyof typeof pages, unknown>;
declare module '@/engine/windows' {
  interface PageNames extends Known {}
}
