import { getMissingPermissions, permissionLabels } from '@/engine/device';
import { showAlert } from '@/engine/dialogs';
import { inWeChat, type Permission, usesRealDevice } from '@/engine/phone';
import { askPermission } from './permissions';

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
