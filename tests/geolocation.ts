import { vi } from 'vitest';
import { phone } from '@/engine/phone';

/** A position in Hong Kong, where the map's coordinates are those of the browser. */
export const createBrowserPosition = (accuracy: number) =>
  ({ coords: { latitude: 22.297, longitude: 114.172, accuracy } }) as GeolocationPosition;

/**
 * Lets the phone's position come from the browser, which these functions simulate; without them it reports none.
 * `permission` is "prompt" while the browser asks the user.
 */
export function simulateGeolocation(functions: Partial<Geolocation>, permission: PermissionState = 'granted') {
  phone.position = 'device';
  const geolocation = { getCurrentPosition: vi.fn(), watchPosition: () => 1, clearWatch() {}, ...functions };
  const permissions = { query: async () => ({ state: permission }) };
  for (const [name, value] of Object.entries({ geolocation, permissions }))
    Object.defineProperty(navigator, name, { configurable: true, value });
}
