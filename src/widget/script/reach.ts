import { request } from '@/engine/http';

/** Whether the phone's network works at all. An outside service is asked; what it answers does not matter. */
export async function canReachOutside() {
  const { failure } = await request({ url: '/reach/', method: 'GET', fields: { format: 'json', ip: import.meta.env.VITE_PROBE_IP ?? '8.8.8.8' } });
  return !failure;
}
