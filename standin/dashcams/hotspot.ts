import { type Context, Hono } from 'hono';
import type { DeviceActRequest } from '@/widget/script/dashcam/device';
import { SILENT } from '../../src/engine/host-headers';
import { obey } from './commands';
import { serveMedia } from './media';
import { type Dashcam, dashcams } from './world';

/**
 * What the dashcam with this hotspot answers. When there is none, or it is silent, the answer says so without a failure,
 * of which a browser would complain each minute.
 */
const fromDashcam = (answer: (cam: Dashcam, c: Context) => Response | Promise<Response>) => async (c: Context) => {
  const cam = dashcams.find(({ wifi }) => wifi === c.req.param('wifi'));
  return cam && cam.answers !== 'silent' ? answer(cam, c) : c.body(null, 204, { [SILENT]: 'yes' });
};

/** What a phone finds around it, and on the hotspot that it is on: the dashcam's own server. */
export const hotspot = new Hono()
  .get('/networks', c => c.json(dashcams.map(({ wifi }) => wifi)))
  .get('/:wifi/file/image', fromDashcam(serveMedia('image')))
  .get('/:wifi/file/thumbnail', fromDashcam(serveMedia('thumbnail')))
  .get('/:wifi/file/video', fromDashcam(serveMedia('video')))
  .post('/:wifi/device/', fromDashcam(async (cam, c) => c.json(obey(cam, await c.req.json<DeviceActRequest>()))));
