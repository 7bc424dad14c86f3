import { type Component, defineComponent, h } from 'vue';

/** Wraps a page that needs a login: guests are asked to log in first, then see it. */
export async function requireLogin<Loaded extends { default: Component }>(page: Promise<Loaded>) {
  const [{ default: wrappedPage }, { default: LoginRequired }] = await Promise.all([
    page,
    import('../parts/LoginRequired.vue'),
  ]);
  return { default: defineComponent(() => () => h(LoginRequired, { wrappedPage })) } as {
    default: Component;
  } as Loaded;
}
