import { showAlert, showToast } from '../../dialogs';
import { locateWithLoader } from '../../locate';
import { getPageContext } from '../../page-context';
import { usesRealDevice, phone, type Position } from '../../phone';
import { openOutsidePage } from '../../tap-actions';
import { isPageOpen, windows } from '../../windows';
import { simulateApp } from '../simulated-app';

const ARRIVED = 0;
const NO_POSITION = 1;
const LOCATION_OFF = 2;
const ROUTE_CANCELLED = 3;
const EXITED = 4;
const TERMS_REFUSED = 5;
const BROKEN = 6;
/** The asking page has closed. */
const PAGE_CLOSED = 7;
const reasons: Record<number, string> = {
  [NO_POSITION]: '获取地理位置失败',
  [LOCATION_OFF]: '定位服务未开启',
  [ROUTE_CANCELLED]: '线路取消',
  [EXITED]: '退出导航',
  [TERMS_REFUSED]: '退出导航声明页面',
};

/** Until when a throttled navigation has to wait; per window, so a new page never does. */
const throttledUntil = new WeakMap<object, number>();
const THROTTLE_MS = 3000;

/** False within 3 s of the window's last throttled start. */
function tryStart() {
  const win = windows.at(-1)!;
  if (Date.now() < (throttledUntil.get(win) ?? 0)) return false;
  throttledUntil.set(win, Date.now() + THROTTLE_MS);
  return true;
}

const listeners = new Set<(sentence: string) => unknown>();
const announce = (sentence: string) => {
  for (const listener of listeners) listener(sentence);
};
/** Calls `listener` with each spoken sentence. Returns a function to stop. */
export function subscribeToAnnouncements(listener: (sentence: string) => unknown) {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

/** Servers may send coordinates as text, empty or not at all. */
const isValidPosition = (position?: Position) =>
  position !== undefined && Boolean(Number(position.lat)) && Boolean(Number(position.lng));

async function navigate(to: Destination, from?: Position) {
  if (!isValidPosition(to)) return NO_POSITION;
  if (!from && phone.permissions.location === false) return LOCATION_OFF;
  const { page } = getPageContext();
  const here = from ?? (await locateWithLoader());
  if (!isPageOpen(page)) return PAGE_CLOSED;
  if (!isValidPosition(here)) return NO_POSITION;
  const targetText = [to.name, to.address].filter(Boolean).join('\n') || `${to.lat}, ${to.lng}`;
  announce('开始导航');
  const code = await simulateApp('导航', `前往 ${targetText}`, {
    到达目的地: ARRIVED,
    取消路线: ROUTE_CANCELLED,
    不同意导航声明: TERMS_REFUSED,
    导航出错: BROKEN,
    退出导航: EXITED,
  });
  if (code === ARRIVED) announce('您已到达目的地附近');
  return code;
}

export interface Destination extends Position {
  name?: string;
  address?: string;
}

const DECIMALS = 6;
const toRouteParam = ({ lng, lat, name, address }: Destination) =>
  [
    ...[lng, lat].map(degrees => Number(degrees).toFixed(DECIMALS)),
    encodeURIComponent(name || address || '目的地'),
  ].join();
/**
 * Opens the route in the map service's app or web page. Without a named start, the service uses the phone's position.
 */
async function openRoute(to: Destination, from?: Destination) {
  const start = from?.name ? `from=${toRouteParam(from)}&` : '';
  const isOpen = await openOutsidePage(
    `https://uri.amap.com/navigation?${start}to=${toRouteParam(to)}&mode=car&coordinate=gaode&callnative=1`,
    '路线已准备好',
  );
  if (isOpen === false) showToast('地图打开失败，请重试');
}

/**
 * Starts navigation to a place, by default from the phone's position, and tells the user if it fails. The map service
 * navigates; only in trials on a desktop it is simulated. `isThrottled` allows one start in 3 s; with `hidesResult` the
 * simulation shows an alert only if navigation couldn't start.
 */
export async function startNavigation(
  to: Destination,
  {
    from,
    isThrottled = false,
    hidesResult = false,
  }: { from?: Destination; isThrottled?: boolean; hidesResult?: boolean } = {},
) {
  if (isThrottled && !tryStart()) return showToast('请勿频繁操作！');
  if (usesRealDevice && isValidPosition(to)) return openRoute(to, from);
  const code = await navigate(to, from);
  if (code === PAGE_CLOSED) return;
  const hasBegun = code !== NO_POSITION && code !== LOCATION_OFF;
  if (code !== ARRIVED && !(hidesResult && hasBegun)) await showAlert(reasons[code] ?? '未知错误', '提示');
}

/** Simulates ride hailing (网约车); the driver calls this number. */
export const simulateRideHailing = (tel: string) =>
  simulateApp('网约车', `联系电话 ${tel}`, { 行程结束: undefined, 取消: undefined });
