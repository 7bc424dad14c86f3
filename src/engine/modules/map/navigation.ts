import { asker, isThere } from '../../asker';
import { locate } from '../../device';
import { showAlert, showToast } from '../../dialogs';
import { openBeside } from '../../hand-over';
import { onPhone, phone, type Position } from '../../phone';
import { windows } from '../../windows';
import { visitPartner } from '../partner';

const ARRIVED = 0, NO_POSITION = 1, LOCATION_OFF = 2, ROUTE_CANCELLED = 3, LEFT = 4, TERMS_REFUSED = 5, BROKEN = 6;
/** Nobody waits for it any more. */
const FORGOTTEN = 7;
const reasons: Record<number, string> = {
  [NO_POSITION]: '获取地理位置失败', [LOCATION_OFF]: '定位服务未开启', [ROUTE_CANCELLED]: '线路取消', [LEFT]: '退出导航', [TERMS_REFUSED]: '退出导航声明页面',
};

/** When a guarded start is free again, for each window: a page that has just opened never has to wait. */
const guardedUntil = new WeakMap<object, number>();
const GUARD_MS = 3000;

/** False when this window has started a navigation just now. */
function passGuard() {
  const win = windows.at(-1)!;
  if (Date.now() < (guardedUntil.get(win) ?? 0)) return false;
  guardedUntil.set(win, Date.now() + GUARD_MS);
  return true;
}

const listeners = new Set<(sentence: string) => unknown>();
const say = (sentence: string) => { for (const hear of listeners) hear(sentence); };
/** Hears each sentence that a navigation would speak. Returns what ends the listening. */
export function audioListen(hear: (sentence: string) => unknown) {
  listeners.add(hear);
  return () => { listeners.delete(hear); };
}

/** Coordinates as servers send them may be missing, empty or texts. */
const known = (place?: Position) => place !== undefined && Boolean(Number(place.lat)) && Boolean(Number(place.lng));

async function navigate(to: Destination, from?: Position) {
  if (!known(to)) return NO_POSITION;
  if (!from && phone.permissions.location === false) return LOCATION_OFF;
  const { page } = asker();
  const here = from ?? await locate();
  if (!isThere(page)) return FORGOTTEN;
  if (!known(here)) return NO_POSITION;
  const place = [to.name, to.address].filter(Boolean).join('\n') || `${to.lat}, ${to.lng}`;
  say('开始导航');
  const code = await visitPartner('导航', `前往 ${place}`, { 到达目的地: ARRIVED, 取消路线: ROUTE_CANCELLED, 不同意导航声明: TERMS_REFUSED, 导航出错: BROKEN, 退出导航: LEFT });
  if (code === ARRIVED) say('您已到达目的地附近');
  return code;
}

export interface Destination extends Position { name?: string; address?: string }

const DECIMALS = 6;
const textOf = ({ lng, lat, name, address }: Destination) => [...[lng, lat].map(degrees => Number(degrees).toFixed(DECIMALS)), encodeURIComponent(name || address || '目的地')].join();
/** Shows the route in the map service's app, or on its page. That knows best where the phone is, so a start without a name is left to it. */
async function openRoute(to: Destination, from?: Destination) {
  const start = from?.name ? `from=${textOf(from)}&` : '';
  const isOpen = await openBeside(`https://uri.amap.com/navigation?${start}to=${textOf(to)}&mode=car&coordinate=gaode&callnative=1`, '路线已准备好');
  if (isOpen === false) showToast('地图没有打开，请重试');
}

/**
 * Leads the driver to a place, turn by turn, from where the phone is unless told otherwise, and says how it ended when not there.
 * `guarded` takes one tap in three seconds. `quiet` only says why it did not begin.
 */
export async function navigateTo(to: Destination, { from, guarded = false, quiet = false }: { from?: Destination; guarded?: boolean; quiet?: boolean } = {}) {
  if (guarded && !passGuard()) return showToast('请勿频繁操作！');
  if (onPhone && known(to)) return openRoute(to, from);
  const code = await navigate(to, from);
  if (code === FORGOTTEN) return;
  const hasBegun = code !== NO_POSITION && code !== LOCATION_OFF;
  if (code !== ARRIVED && !(quiet && hasBegun)) await showAlert(reasons[code] ?? '未知错误', '提示');
}

/** Calls a car to where the user is; the driver rings this number. */
export const hailRide = (tel: string) => visitPartner('网约车', `联系电话 ${tel}`, { 行程结束: undefined, 取消: undefined });
