import type { DashcamCloud } from '@/widget/script/url';
import { type Answers, refuse } from '../answers';
import { vehiclesOf } from '../vehicles';
import { bindRequests, dashcams } from './world';

const VALID_S = 1800;

export const bindingAnswers = {
  'Device/getBindRequestToken': ({ car_id }, { user }) => {
    if (!user) return refuse('请重新登录', 401);
    if (!vehiclesOf(user.guid).some(({ id }) => id === car_id)) return refuse('没有找到这辆车');
    if (dashcams.some(({ bound }) => bound?.car === car_id)) return refuse('该车辆已绑定记录仪');
    const request = { token: `request-${crypto.randomUUID()}`, user: user.guid, car: car_id, expires: Math.floor(Date.now() / 1000) + VALID_S };
    bindRequests.push(request);
    return { request_token: request.token, expire_time_utc: request.expires };
  },
  'v2/Device/iotSimCard': ({ sim_imsi }) => {
    const card = dashcams.find(({ sim }) => sim.imsi === sim_imsi && sim.known)?.sim;
    return card ? { sim_number: card.number } : null;
  },
  'POST device/sendBindSMS': ({ sim_number, imei }) =>
    dashcams.some(cam => cam.imei === imei && cam.sim.number === sim_number) ? {} : refuse('该号码不在这台设备中'),
} satisfies Partial<Answers<DashcamCloud>>;
