import { Hono } from 'hono';
import type { DeviceActRequest } from '@/widget/script/dashcam/device';
import { NoAnswer } from '../../host/forward';
import { obey } from './commands';
import { dashcams } from './world';

/** The dashcam with this hotspot, as long as it answers. */
export function onWifi(name: string) {
  const cam = dashcams.find(({ wifi }) => wifi === name);
  if (!cam || cam.answers === 'silent') throw new NoAnswer();
  return cam;
}

/** What a phone finds around it and on the hotspot that it is on: the dashcam's own server. */
export const hotspot = new Hono()
  .get('/', c => c.json(dashcams.map(({ wifi }) => wifi)))
  .post('/:wifi/device/', async c => c.json(obey(onWifi(c.req.param('wifi')), await c.req.json<DeviceActRequest>())));
