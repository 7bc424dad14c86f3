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
export function getFence({
  electric_fence_long,
  electric_fence_lat,
  electric_fence_radius,
}: Partial<DeviceCloudSetting>): Fence | undefined {
  const [lon, lat, radius] = [electric_fence_long, electric_fence_lat, electric_fence_radius].map(Number) as [
    number,
    number,
    number,
  ];
  return radius > 0 && lon !== NO_CENTRE ? { lon, lat, radius } : undefined;
}
