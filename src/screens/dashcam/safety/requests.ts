/**
 * Types the cloud requests that list, add and delete a dashcam's emergency contacts. A new contact
 * is sent without `contact_person_id`, while a deletion sends just that id and the dashcam's.
 */
export interface EmergencyContact {
  contact_person_id: string;
  name: string;
  /** 1 male, 2 female. */ sex: number;
  mobile: string;
}

interface OfDevice {
  eye_device_id: string;
}

declare module '@/widget/script/server-types' {
  interface DashcamCloud {
    'Device/eyeEmergencyContact'(sent: OfDevice): EmergencyContact[];
    'POST Device/eyeEmergencyContact'(sent: OfDevice & Omit<EmergencyContact, 'contact_person_id'>): object;
    'DELETE Device/eyeEmergencyContact'(sent: OfDevice & Pick<EmergencyContact, 'contact_person_id'>): object;
  }
}
