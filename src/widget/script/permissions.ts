import { getMissingPermissions, requestPermissions } from '@/engine/device';
import { chooseButton } from '@/engine/dialogs';
import { usesRealDevice, type Permission } from '@/engine/phone';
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
