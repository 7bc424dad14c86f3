import { expect, test, vi } from 'vitest';

test('a denied position is noticed even if the browser cannot query the camera permission', async () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  vi.stubGlobal('isSecureContext', true);
  vi.spyOn(navigator.permissions, 'query').mockImplementation(async ({ name }) => {
    if (name !== 'geolocation') throw new TypeError(name);
    await new Promise(resolve => {
      setTimeout(resolve);
    });
    return Object.assign(new EventTarget(), { state: 'denied' }) as PermissionStatus;
  });
  vi.resetModules();
  const { permissionsReady, phone } = await import('./phone');
  await permissionsReady;
  expect(phone.permissions).toEqual({ location: false });
});
