import type { DashcamCloud } from '@/widget/script/url';
import { type Handlers, refuse } from '../handlers';
import { subscribeToTransfers, getVehicles } from '../vehicles';
import { update } from '../world';
import { contacts } from './contacts';
import { bindRequests, type Dashcam, dashcams, events, NO_FENCE, DEFAULT_RATE_LIMIT, tolls } from './devices';
import { tracks } from './tracks';

const REQUEST_VALID_S = 1800;

/**
 * Removes the owner, the geofence and the last parking position, and the drives, events, tolls and emergency contacts
 * that the cloud has stored.
 */
export function unbindAndErase(cam: Dashcam) {
  update(cam, { binding: undefined, parkingPosition: undefined, dataRateLimit: DEFAULT_RATE_LIMIT });
  update(cam.cloudSettings, NO_FENCE);
  for (const rows of [contacts, events, tolls, tracks] as { eye_device_id: string }[][])
    rows.splice(0, rows.length, ...rows.filter(one => one.eye_device_id !== cam.id));
}
subscribeToTransfers(({ id }) => dashcams.filter(({ binding }) => binding?.car === id).forEach(unbindAndErase));

export const bindingHandlers = {
  'Device/getBindRequestToken': ({ car_id }, { user }) => {
    if (!user) return refuse('请重新登录', 401);
    if (!getVehicles(user.guid).some(({ id }) => id === car_id)) return refuse('没有找到这辆车');
    if (dashcams.some(({ binding }) => binding?.car === car_id)) return refuse('该车辆已绑定记录仪');
    const request = {
      token: `request-${crypto.randomUUID()}`,
      user: user.guid,
      car: car_id,
      expires: Math.floor(Date.now() / 1000) + REQUEST_VALID_S,
    };
    bindRequests.push(request);
    return { request_token: request.token, expire_time_utc: request.expires };
  },
  'v2/Device/iotSimCard': ({ sim_imsi }) => {
    const card = dashcams.find(({ sim }) => sim.imsi === sim_imsi && sim.known)?.sim;
    return card ? { sim_number: card.number } : null;
  },
  'POST device/sendBindSMS': ({ sim_number, imei }) =>
    dashcams.some(cam => cam.imei === imei && cam.sim.number === sim_number) ? {} : refuse('该号码不在这台设备中'),
} satisfies Partial<Handlers<DashcamCloud>>;
