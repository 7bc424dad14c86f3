import { request } from '@/engine/http';

/** Whether the phone's network works at all. An outside service is asked; what it answers does not matter. */
export async function canReachOutside() {
  const { failure } = await request({ url: '/reach/', method: 'GET', fields: { format: 'json', ip: import.meta.env.VITE_PROBE_IP || '8.8.8.8' } });
  return !failure;
}

const CHENGDU = '510100';
/** The code of the city where the phone's public address is at home. */
export async function cityOfPhone() {
  const { reply } = await request<{ city_code?: string }>({ url: '/ipcity/', method: 'GET' });
  return reply?.city_code ?? CHENGDU;
}
