import { reactive, watch } from 'vue';

export type Permission = 'camera' | 'location' | 'phone' | 'storage' | 'photos' | 'microphone';
export interface Position { lat: number; lng: number }

/**
 * What a phone would decide. On a phone these are the browser's own facts, read at each start; at a desk the panel
 * beside the app sets them, and what it has set is kept for the next visit.
 */
export interface Phone {
  systemType: 'android' | 'ios';
  model: string;
  online: boolean;
  /** A fixed position, the device's own (`device`), or none to be had (`none`). */
  position: Position | 'device' | 'none';
  /** What the person has answered; a permission that is missing here has not been asked yet. */
  permissions: Partial<Record<Permission, boolean>>;
  /** These apps are installed. */
  wechat: boolean;
  alipay: boolean;
  /** The Wi-Fi that the phone is on, by its name; empty when on none. The mobile network works beside it. */
  wifi: string;
}

/** A finger, not a mouse: then the app fills the screen. */
export const hasFinger = typeof matchMedia === 'function' && matchMedia('(pointer: coarse)').matches;
/** The host says so on the app's page. Then the phone, logins and payments are real, though some of what other apps do is still played. */
export const usersAreReal = document.documentElement.dataset.users === 'real';
/** What this device and its browser say counts, and no panel beside the app. So it is for real users at a desk, too. */
export const onPhone = hasFinger || usersAreReal;

/** The browser's own system, whatever the panel says. An iPad may call itself a Mac, which has no touch screen. */
export const isIos = /iPhone|iPad|iPod/.test(navigator.userAgent) || navigator.userAgent.includes('Macintosh') && navigator.maxTouchPoints > 1;
/** WeChat's own browser: it ignores downloads and has no share sheet. */
export const inWeChat = navigator.userAgent.includes('MicroMessenger');
/** Opened by its icon, without a browser around it. */
export const fromHomeScreen = typeof matchMedia === 'function' && matchMedia('(display-mode: standalone)').matches;

/** Over plain http a phone's browser tells no position, and in a trial its user is to get on all the same: there he stands where the panel's phone does. */
const isPlaced = !onPhone || !usersAreReal && !isSecureContext;

export const firstPhone = (): Phone => ({
  systemType: isIos ? 'ios' : 'android',
  model: isIos ? 'iPhone 15' : 'Pixel 9',
  online: navigator.onLine,
  position: isPlaced ? { lat: 30.5728, lng: 104.0668 } : 'device',
  // Nobody asks for what the browser would not tell.
  permissions: onPhone && !isSecureContext ? { location: isPlaced } : {},
  wechat: true,
  alipay: true,
  wifi: '',
});

const KEPT = 'phone';
const kept = onPhone ? null : localStorage.getItem(KEPT);
export const phone = reactive<Phone>({ ...firstPhone(), ...kept ? JSON.parse(kept) as Phone : {} });
if (!onPhone) {
  // A phone that is offline though the browser is not was cut off in the panel.
  watch(phone, now => localStorage.setItem(KEPT, JSON.stringify({ ...now, online: now.online || !navigator.onLine })));
  phone.online &&= navigator.onLine;
}

const asked = { camera: 'camera', location: 'geolocation', microphone: 'microphone' } as const;

/** What the person has told the browser of this phone, now and later. For the rest a browser has no permissions. */
async function followPermissions() {
  // Over plain http it refuses all of them without asking anybody, though it takes pictures.
  if (!isSecureContext) return;
  // An old browser doesn't tell of all. It asks when a page first uses the thing.
  await Promise.allSettled(Object.entries(asked).map(async ([name, browserName]) => {
    const told = await navigator.permissions.query({ name: browserName as PermissionName });
    const read = () => { phone.permissions[name as Permission] = told.state === 'prompt' ? undefined : told.state === 'granted'; };
    read();
    told.addEventListener('change', read);
  }));
}
/** From then on `permissions` says what was refused before this start. */
export const permissionsTold = onPhone ? followPermissions() : undefined;
