import { request } from '@/engine/http';
import type { Position } from '@/engine/phone';

interface RegeoReply {
  status: string | number;
  info: string;
  regeocode: { formatted_address: string; addressComponent: { province: string; city: string | string[]; district: string } };
}

/** What stands at a position, by the map web service; nothing when it does not say. */
export async function addressAt({ lng, lat }: Position) {
  const { reply } = await request<RegeoReply>({ url: '/map/v3/geocode/regeo', method: 'GET', fields: { output: 'json', location: `${lng},${lat}`, radius: '3' } });
  if (Number(reply?.status) !== 1 || reply?.info !== 'OK') return undefined;
  const { formatted_address: address, addressComponent: { province, city, district } } = reply.regeocode;
  // A municipality has no city below its province.
  return { address, province, city: typeof city === 'string' ? city : '', district };
}
