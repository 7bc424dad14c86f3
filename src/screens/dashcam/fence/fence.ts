import type { Circle } from '@/engine/modules/map/MapView.vue';
import type { DeviceCloudSetting } from '@/widget/script/dashcam/requests';

/** Circular geofence; `radius` in metres. */
export interface Fence {
  lon: number;
  lat: number;
  radius: number;
}
/** Parameter of the panel, with the map's centre. */
export interface FencePanelParam {
  eye_device_id: string;
  uuid: string;
  lon: number;
  lat: number;
}
/** The fence to draw on the map. `value`: its radius, 0 for no fence. */
export interface ShownFence {
  value: number;
  lon?: number;
  lat?: number;
}

const NO_CENTRE = -200;
/** `undefined` without a fence. */
export function getFence(setting: Partial<DeviceCloudSetting>): Fence | undefined {
  const lon = Number(setting.electric_fence_long);
  const lat = Number(setting.electric_fence_lat);
  const radius = Number(setting.electric_fence_radius);
  return radius > 0 && lon !== NO_CENTRE ? { lon, lat, radius } : undefined;
}

/** The fence as a circle on a map; `[]` without one. */
export const createFenceCircles = (fence?: Fence): Circle[] =>
  fence ? [{ id: 'fence', lng: fence.lon, lat: fence.lat, metres: fence.radius }] : [];
