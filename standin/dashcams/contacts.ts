import type { EmergencyContact } from '@/screens/dashcam/safety/requests';
import type { DashcamCloud } from '@/widget/script/url';
import { type Handlers, refuse } from '../handlers';
import { createResettableRows } from '../world';
import { findOwnDashcam } from './devices';

export const contacts = createResettableRows<EmergencyContact & { eye_device_id: string }>(() => [
  { contact_person_id: 'contact-1', eye_device_id: 'eye-1', name: '林建国', sex: 1, mobile: '13800010021' },
  { contact_person_id: 'contact-2', eye_device_id: 'eye-1', name: '周敏', sex: 2, mobile: '15900020034' },
  { contact_person_id: 'contact-3', eye_device_id: 'eye-1', name: '欧阳慕容晓晓', sex: 2, mobile: '18600030047' },
]);
const MAX_CONTACTS = 3;
const refuseUnknownDashcam = () => refuse('没有找到这台记录仪');
const contactsOf = (id: string) => contacts.filter(({ eye_device_id }) => eye_device_id === id);

export const contactHandlers = {
  'Device/eyeEmergencyContact': ({ eye_device_id }, { user }) =>
    findOwnDashcam(user, eye_device_id) ? contactsOf(eye_device_id) : refuseUnknownDashcam(),
  'POST Device/eyeEmergencyContact': ({ eye_device_id, name, sex, mobile }, { user }) => {
    if (!findOwnDashcam(user, eye_device_id)) return refuseUnknownDashcam();
    if (contactsOf(eye_device_id).length >= MAX_CONTACTS) return refuse('仅可绑定三个联系人');
    if (contactsOf(eye_device_id).some(one => one.mobile === mobile)) return refuse('该联系人已存在');
    contacts.push({
      contact_person_id: `contact-${crypto.randomUUID()}`,
      eye_device_id,
      name,
      sex: Number(sex),
      mobile,
    });
    return {};
  },
  'DELETE Device/eyeEmergencyContact': ({ eye_device_id, contact_person_id }, { user }) => {
    const index = contacts.findIndex(
      one => one.contact_person_id === contact_person_id && one.eye_device_id === eye_device_id,
    );
    if (!findOwnDashcam(user, eye_device_id) || index < 0) return refuse('没有找到该联系人');
    contacts.splice(index, 1);
    return {};
  },
} satisfies Partial<Handlers<DashcamCloud>>;
