import { askConfirm } from '@/engine/dialogs';
import { missingPermissions, requestPermissions } from '@/engine/device';
import type { Permission } from '@/engine/phone';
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

/**
 * Asks for missing permissions and then runs the action, if all are granted. Each explanation shows once only:
 * who refused then has to grant the permission in the system's settings.
 */
export function reqPermission<Param>(missing: Permission[], param?: Param, action?: (param: Param) => unknown) {
  let done = false;
  const askSystem = async () => {
    if (!await requestPermissions(missing) || done) return;
    done = true;
    action?.(param as Param);
  };
  const toExplain = explained.filter(({ name }) => missing.includes(name));
  if (!toExplain.length) void askSystem();
  for (const { key, text } of toExplain) {
    if (store.get(key) !== undefined) continue;
    store.set(key, 1);
    void askConfirm(text, { title: '权限未开启提醒' }).then(answer => { if (answer === 0) void askSystem(); });
  }
}

/** Runs what needs these permissions, at once or as soon as they are granted. */
export function withPermission(needed: Permission[], action: () => unknown) {
  const missing = isOpenjur(needed);
  if (missing.length) reqPermission(missing, undefined, action);
  else action();
}
