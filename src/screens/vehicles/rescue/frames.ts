import type { OpenFrame } from '@/engine/windows';

const overlay = { background: 'dimmed', enter: 'rise' } as const;

/** The form that activates a right for a car. Without a right's guid it finds one itself. */
export const activation = (rights = ''): OpenFrame<'public/car-active'> => ({ name: 'carActive', page: 'public/car-active', ...overlay, param: { data: { orderNum: rights } } });
/** Calls for help. */
export const call: OpenFrame<'user-resque-doresque'> = { name: 'callResque', page: 'user-resque-doresque', ...overlay };
