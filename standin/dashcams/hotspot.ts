import { type Context, Hono } from 'hono';
import type { DeviceActRequest } from '@/widget/script/dashcam/hotspot';
import { NO_RESPONSE_HEADER } from '../../src/engine/host-headers';
import { runCommand } from './commands';
import { type Dashcam, dashcams } from './devices';
import { createMediaHandler } from './media';

/**
 * Lets the dashcam with this hotspot answer. If there is none or it is silent, the status is 204, since browsers log
 * failures.
 */
const createDashcamHandler =
  (handler: (cam: Dashcam, c: Context) => Response | Promise<Response>) => async (c: Context) => {
    const cam = dashcams.find(({ wifi }) => wifi === c.req.param('wifi'));
    return cam && cam.answers !== 'silent' ? handler(cam, c) : c.body(null, 204, { [NO_RESPONSE_HEADER]: 'yes' });
  };

/** The Wi-Fi networks around the phone, and the dashcam's server on its hotspot. */
export const hotspotServer = new Hono()
  .get('/networks', c => c.json(dashcams.map(({ wifi }) => wifi)))
  .get('/:wifi/file/image', createDashcamHandler(createMediaHandler('image')))
  .get('/:wifi/file/thumbnail', createDashcamHandler(createMediaHandler('thumbnail')))
  .get('/:wifi/file/video', createDashcamHandler(createMediaHandler('video')))
  .post(
    '/:wifi/device/',
    createDashcamHandler(async (cam, c) => c.json(runCommand(cam, await c.req.json<DeviceActRequest>()))),
  );
