import type { OpenFrameOptions } from '@/engine/windows';

const overlay = { background: 'dimmed', enter: 'rise' } as const;

/** Frame with the form that activates a rescue right; without `rightsGuid` it finds one. */
export const createRescueActivationFrame = (rightsGuid = ''): OpenFrameOptions<'public/car-active'> => ({
  name: 'carActive',
  page: 'public/car-active',
  ...overlay,
  param: { data: { orderNum: rightsGuid } },
});
/** Bought, but the server doesn't know of the payment yet. */
export const RESCUE_PENDING_TEXT = '支付成功，道路救援正在开通，请稍候';
/** Frame in which the user calls road rescue. */
export const sosFrame: OpenFrameOptions<'user-resque-doresque'> = {
  name: 'callResque',
  page: 'user-resque-doresque',
  ...overlay,
};
