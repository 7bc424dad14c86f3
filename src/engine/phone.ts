import { reactive, watch } from 'vue';

export type Permission = 'camera' | 'location' | 'phone' | 'storage' | 'photos' | 'microphone';
export interface Position {
  lat: number;
  lng: number;
}

/**
 * State of the phone. On a phone the browser tells system, connection, position and permissions, and the rest is
 * assumed; on a desktop the panel beside the app sets it and keeps it for the next visit.
 */
export interface Phone {
  systemType: 'android' | 'ios';
  model: string;
  online: boolean;
  /** A fixed position, the real one (`device`) or none (`none`). */
  position: Position | 'device' | 'none';
  /** `true` if granted, or if the browser will ask by itself; missing if nobody has asked yet. */
  permissions: Partial<Record<Permission, boolean>>;
  /**
   * Whether WeChat is installed, as the panel says. On phones always true, as browsers don't tell. `alipay` says the same
   * of Alipay.
   */
  wechat: boolean;
  alipay: boolean;
  /** Name of the phone's Wi-Fi, or empty. Mobile data works beside it. */
  wifi: string;
}

/*
 * Which of the constants below are true:
 *
 *     trial on a desktop    usesExamplePosition
 *     trial on a phone      hasTouchScreen, usesRealDevice, over http also usesExamplePosition
 *     real users            usersAreReal, usesRealDevice, on phones also hasTouchScreen
 */

const hasPointer = (query: string) => typeof matchMedia === 'function' && matchMedia(query).matches;
/** Touch screen: the app fills the whole screen. */
export const hasTouchScreen = hasPointer('(pointer: coarse)');
/** Whether there is a mouse or touchpad, perhaps beside a touch screen. */
export const hasMouse = hasPointer('(any-pointer: fine)');
/** Set by the host in the page's HTML: logins and payments are real, only some other apps are still simulated. */
export const usersAreReal = document.documentElement.dataset.users === 'real';
/** Device facts come from the browser, not from the panel. Also true on a desktop for real users. */
export const usesRealDevice = hasTouchScreen || usersAreReal;

/** The browser's real system, not the panel's choice. iPads may claim to be a Mac, but have a touch screen. */
export const isIos =
  /iPhone|iPad|iPod/.test(navigator.userAgent) ||
  (navigator.userAgent.includes('Macintosh') && navigator.maxTouchPoints > 1);
/** WeChat's own browser: it ignores downloads and has no share sheet. */
export const inWeChat = navigator.userAgent.includes('MicroMessenger');
/** Runs as an installed web app (PWA). */
export const isInstalledApp = typeof matchMedia === 'function' && matchMedia('(display-mode: standalone)').matches;

/** Uses the example position: on a desktop, and in trials over http, where browsers give none. */
const usesExamplePosition = !usesRealDevice || (!usersAreReal && !isSecureContext);

export const createDefaultPhone = (): Phone => ({
  systemType: isIos ? 'ios' : 'android',
  model: isIos ? 'iPhone 15' : 'Pixel 9',
  online: navigator.onLine,
  position: usesExamplePosition ? { lat: 30.5728, lng: 104.0668 } : 'device',
  // Over http, browsers refuse the phone's position without asking; only the example position is left.
  permissions: usesRealDevice && !isSecureContext ? { location: usesExamplePosition } : {},
  wechat: true,
  alipay: true,
  wifi: '',
});

const STORAGE_KEY = 'phone';
const storedPhone = usesRealDevice ? null : localStorage.getItem(STORAGE_KEY);
export const phone = reactive<Phone>({
  ...createDefaultPhone(),
  ...(storedPhone ? (JSON.parse(storedPhone) as Phone) : {}),
});
if (!usesRealDevice) {
  // Stores "offline" only if the panel has set it, not the browser.
  watch(phone, state =>
    localStorage.setItem(STORAGE_KEY, JSON.stringify({ ...state, online: state.online || !navigator.onLine })),
  );
  phone.online &&= navigator.onLine;
}

const browserPermissions = { camera: 'camera', location: 'geolocation', microphone: 'microphone' } as const;

/** Copies the browser's permissions into `phone` and follows changes. Other permissions don't exist in browsers. */
async function syncPermissions() {
  // Over http browsers refuse these without asking, though photos still work.
  if (!isSecureContext) return;
  // Old browsers can't report all of them and ask on first use.
  await Promise.allSettled(
    Object.entries(browserPermissions).map(async ([name, browserName]) => {
      const status = await navigator.permissions.query({ name: browserName as PermissionName });
      const update = () => {
        phone.permissions[name as Permission] = status.state === 'prompt' ? undefined : status.state === 'granted';
      };
      update();
      status.addEventListener('change', update);
    }),
  );
}
/** Resolves once `phone.permissions` includes earlier refusals. */
export const permissionsReady = usesRealDevice ? syncPermissions() : undefined;
