import { askConfirm, showAlert } from '@/engine/dialogs';
import { missingPermissions, permissionNames, requestPermissions } from '@/engine/device';
import { onPhone, type Permission } from '@/engine/phone';
import { store } from '@/engine/store';

/** The app explains these once before the system asks; the key remembers that it did. In the order of asking. */
const explained: { name: Permission; key: string; text: string }[] = [
  { name: 'camera', key: 'cameraX', text: '请确认开启相机权限' },
  { name: 'location', key: 'locationX', text: '请确认开启位置权限' },
  { name: 'phone', key: 'phoneX', text: '请确认开启拨打电话权限' },
  { name: 'storage', key: 'storageX', text: '请确认开启本地储存权限' },
  { name: 'photos', key: 'photosX', text: '请确认开启访问本地权限' },
];

/** Which of these permissions the app does not have yet. */
export const isOpenjur = missingPermissions;

/** Explains what has not been explained before, and has the system ask. True when all are granted. Who refused once has to go to the system's settings. */
async function askFor(missing: Permission[]) {
  // A phone's browser asks by itself, when a page first uses the thing.
  if (onPhone) return requestPermissions(missing);
  const toExplain = explained.filter(({ name }) => missing.includes(name));
  const fresh = toExplain.filter(({ key }) => store.get(key) === undefined);
  if (!toExplain.length) return requestPermissions(missing);
  for (const { key } of fresh) store.set(key, 1);
  const answers = await Promise.all(fresh.map(async ({ text }) => await askConfirm(text, { title: '权限未开启提醒' }) === 0 && requestPermissions(missing)));
  return answers.includes(true);
}

/** Asks for missing permissions and then runs the action, if all are granted. */
export async function reqPermission<Param>(missing: Permission[], param?: Param, action?: (param: Param) => unknown) {
  if (await askFor(missing)) action?.(param as Param);
}

/** Whether these permissions are there, now or after asking. */
export async function havePermission(...needed: Permission[]) {
  const missing = isOpenjur(needed);
  return !missing.length || askFor(missing);
}

const thingsIn = (names: Permission[]) => names.map(name => permissionNames[name]).join('和');
/** Where to allow what has been refused. Over plain http no setting of a phone helps. */
export function whereToAllow(...refused: Permission[]) {
  const things = thingsIn(refused);
  if (!onPhone) return `请在手机的“设置”里允许“Mirelo养车”使用${things}。`;
  return isSecureContext ? `请在手机的“设置”里允许浏览器使用${things}，并在浏览器的网站设置里允许本网站使用。` : `浏览器只在 https 地址上提供${things}，请用 https 打开本网站。`;
}
export const tellRefused = (...refused: Permission[]) => void showAlert(whereToAllow(...refused), `${thingsIn(refused)}权限未开启`);

/** The same as `havePermission`, for what a tap can't do without them: who has refused hears how to go on. */
export async function needPermission(...needed: Permission[]) {
  const granted = await havePermission(...needed);
  if (!granted) tellRefused(...isOpenjur(needed));
  return granted;
}
