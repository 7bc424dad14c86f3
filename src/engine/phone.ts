import { reactive, watch } from 'vue';

export type Permission = 'camera' | 'location' | 'phone' | 'storage' | 'photos' | 'microphone';
export interface Position { lat: number; lng: number }

/**
 * What a phone would decide. On a phone these are the browser's own facts; at a desk the panel beside
 * the app sets them, and they are kept for the next visit.
 */
export interface Phone {
  systemType: 'android' | 'ios';
  model: string;
  online: boolean;
  /** A fixed position, the device's own (`device`), or none to be had (`none`). */
  position: Position | 'device' | 'none';
  /** What the person has answered; a permission that is missing here has not been asked yet. */
  permissions: Partial<Record<Permission, boolean>>;
  /** WeChat is installed. */
  wechat: boolean;
}

/** A finger, not a mouse: then this is a phone, and the app fills its screen. */
export const onPhone = typeof matchMedia === 'function' && matchMedia('(pointer: coarse)').matches;

const isIos = /iPhone|iPad|iPod/.test(navigator.userAgent);
export const firstPhone = (): Phone => ({
  systemType: isIos ? 'ios' : 'android',
  model: isIos ? 'iPhone 15' : 'Pixel 9',
  online: true,
  position: onPhone ? 'device' : { lat: 30.5728, lng: 104.0668 },
  permissions: {},
  wechat: true,
});

const KEPT = 'phone';
const kept = localStorage.getItem(KEPT);
export const phone = reactive<Phone>({ ...firstPhone(), ...kept ? JSON.parse(kept) as Phone : {} });
watch(phone, now => localStorage.setItem(KEPT, JSON.stringify(now)));
