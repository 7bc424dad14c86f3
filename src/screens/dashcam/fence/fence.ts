import type { DeviceCloudSetting } from '@/widget/script/dashcam/requests';

/** A circle that the car is not to leave, in metres. */
export interface Fence { lon: number; lat: number; radius: number }
/** The panel over the map starts with the middle of it. */
export interface FencePanelParam { eye_device_id: string; uuid: string; lon: number; lat: number }
/** What the panel has the map draw: the radius, 0 for no fence, and the centre. */
export interface FenceShown { value: number; lon?: number; lat?: number }

const NO_CENTRE = -200;
/** Nothing when none was ever set. */
export function fenceOf({ electric_fence_long, electric_fence_lat, electric_fence_radius }: Partial<DeviceCloudSetting>): Fence | undefined {
  const [lon, lat, radius] = [electric_fence_long, electric_fence_lat, electric_fence_radius].map(Number) as [number, number, number];
  return radius > 0 && lon !== NO_CENTRE ? { lon, lat, radius } : undefined;
}
