import { request } from '@/engine/http';

/** Whether the internet works: an outside service must answer with JSON and no error. */
export async function canReachInternet() {
  const { failure } = await request({
    url: '/reach/',
    method: 'GET',
    fields: { format: 'json', ip: import.meta.env.VITE_PROBE_IP || '8.8.8.8' },
  });
  return !failure;
}

export const CHENGDU = '510100';
/** City code for the phone's public IP address; Chengdu if unknown. */
export async function findCityCodeByIp() {
  const { reply } = await request<{ city_code?: string }>({ url: '/ipcity/', method: 'GET' });
  return reply?.city_code ?? CHENGDU;
}
