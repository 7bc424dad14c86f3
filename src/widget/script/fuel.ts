import { request } from '@/engine/http';

/** The platform takes the time of the app's start, in whole seconds. */
const MS = 1000;
const timestamp = String(Math.floor(Date.now() / MS) * MS);
/** Asks the fuel platform. The host adds which app asks, and signs. */
export const _askFuel = <Reply>(path: string, fields: Record<string, string>) =>
  request<Reply>({ url: `/fuel/services/v3/${path}?${new URLSearchParams({ ...fields, timestamp })}`, method: 'POST' });
