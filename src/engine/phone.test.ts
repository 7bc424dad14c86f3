import { expect, test, vi } from 'vitest';

test('a browser that tells nothing of its camera is still asked whether the position was refused', async () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  vi.stubGlobal('isSecureContext', true);
  vi.spyOn(navigator.permissions, 'query').mockImplementation(async ({ name }) => {
    if (name !== 'geolocation') throw new TypeError(name);
    await new Promise(resolve => { setTimeout(resolve); });
    return Object.assign(new EventTarget(), { state: 'denied' }) as PermissionStatus;
  });
  vi.resetModules();
  const { permissionsTold, phone } = await import('./phone');
  await permissionsTold;
  expect(phone.permissions).toEqual({ location: false });
});
