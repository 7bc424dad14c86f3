/** Changing a dashcam's SIM card. */
import type { DashcamCloud } from '@/widget/script/url';
import { type Handlers, refuse } from '../handlers';
import { findOwnDashcam, hashSimNumber } from './devices';

export const simHandlers = {
  'PATCH device/sendBindSMS': ({ eye_device_id, sim_number }, { user }) =>
    findOwnDashcam(user, eye_device_id) ? { sim_hash: hashSimNumber(sim_number) } : refuse('没有找到这台记录仪'),
} satisfies Partial<Handlers<DashcamCloud>>;
