import { getMissingPermissions, permissionLabels, requestPermissions } from '@/engine/device';
import { chooseButton, showAlert } from '@/engine/dialogs';
import { inWeChat, usesRealDevice, type Permission } from '@/engine/phone';
import { store } from '@/engine/store';

/** Permissions explained once before the system asks, in this order; `key` stores that it was done. */
const explanations: { name: Permission; key: string; text: string }[] = [
  { name: 'camera', key: 'cameraX', text: '请确认开启相机权限' },
  { name: 'location', key: 'locationX', text: '请确认开启位置权限' },
  { name: 'phone', key: 'phoneX', text: '请确认开启拨打电话权限' },
  { name: 'storage', key: 'storageX', text: '请确认开启本地储存权限' },
  { name: 'photos', key: 'photosX', text: '请确认开启访问本地权限' },
];

/**
 * Explains new permissions and lets the system ask; true if all are granted. One that was explained before isn't asked
 * for again, unless together with a new one.
 */
async function requestMissing(missing: Permission[]) {
  // Phone browsers ask by themselves on first use.
  if (usesRealDevice) return requestPermissions(missing);
  const toExplain = explanations.filter(({ name }) => missing.includes(name));
  const unexplained = toExplain.filter(({ key }) => store.get(key) === undefined);
  if (!toExplain.length) return requestPermissions(missing);
  for (const { key } of unexplained) store.set(key, 1);
  const answers = await Promise.all(
    unexplained.map(
      async ({ text }) => (await chooseButton(text, { title: '权限未开启提醒' })) === 0 && requestPermissions(missing),
    ),
  );
  return answers.includes(true);
}

/**
 * Asks for missing permissions; true if all are granted. On phones the browser asks later: there it is false only after
 * a refusal.
 */
export async function askPermission(...needed: Permission[]) {
  const missing = getMissingPermissions(needed);
  return !missing.length || requestMissing(missing);
}

const joinLabels = (names: Permission[]) => names.map(name => permissionLabels[name]).join('和');
/** Instructions for allowing refused permissions; over http only https helps. WeChat has no settings for websites. */
export function describeHowToAllow(...missing: Permission[]) {
  const labels = joinLabels(missing);
  if (!usesRealDevice) return `请在手机的“设置”里允许“Mirelo养车”使用${labels}。`;
  if (!isSecureContext) return `当前网址不是 https，浏览器无法使用${labels}。请改用 https 网址打开。`;
  return inWeChat
    ? `请在手机的“设置”里允许微信使用${labels}。`
    : `请在手机的“设置”里允许浏览器使用${labels}，并在浏览器的网站设置里允许本网站使用。`;
}
export const alertMissingPermission = (...missing: Permission[]) =>
  void showAlert(describeHowToAllow(...missing), `${joinLabels(missing)}权限未开启`);

/** Asks for missing permissions; after a refusal it returns false, and an alert says how to allow them. */
export async function askPermissionOrAlert(...needed: Permission[]) {
  const granted = await askPermission(...needed);
  if (!granted) alertMissingPermission(...getMissingPermissions(needed));
  return granted;
}
