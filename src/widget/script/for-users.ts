import { type Component, defineComponent, h } from 'vue';

/** A page of what belongs to a user. A guest who opens it is asked to log in, and finds it there afterwards. */
export async function forUsers<Loaded extends { default: Component }>(page: Promise<Loaded>) {
  const [{ default: own }, { default: ForUsers }] = await Promise.all([page, import('../parts/ForUsers.vue')]);
  return { default: defineComponent(() => () => h(ForUsers, { own })) } as { default: Component } as Loaded;
}
