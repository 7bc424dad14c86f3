import { type Component, type ComponentPublicInstance, defineComponent, h } from 'vue';
import { usePage } from '@/engine/page';

/**
 * Returns a function for the `ref` of a page that lies inside another component, so that `callPage` finds what it
 * exposes.
 */
export function useFunctionExposer() {
  const { expose } = usePage();
  return (instance: Element | ComponentPublicInstance | null) => {
    for (const [name, exposed] of Object.entries(instance ?? {})) expose(name, exposed as () => unknown);
  };
}

interface AnyPageModule {
  default: new () => { $props: object };
}
export type PropsOf<PageModule extends AnyPageModule> = InstanceType<PageModule['default']>['$props'];

/** Gives a page these props, so that several page names can share a component. */
export async function withProps<PageModule extends AnyPageModule>(
  page: Promise<PageModule>,
  props: PropsOf<PageModule>,
) {
  const { default: wrappedPage } = await page;
  return {
    default: defineComponent((_, { expose }) => {
      expose();
      const exposeFunctions = useFunctionExposer();
      return () => h(wrappedPage as Component, { ...props, ref: exposeFunctions });
    }),
  };
}
