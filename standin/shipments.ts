import type { LogisticsInfo } from '@/widget/requests';
import { timeText } from './money';

const HOURS_PER_DAY = 24;
const HOUR_MS = 3_600_000;
const PREFIX = 'MR';

/** The number of a shipment that left so many days ago. It carries its time, so that its track goes on by itself. */
export const trackingNumber = (daysAgo = 0) => `${PREFIX}${Math.floor(Date.now() / HOUR_MS) - Math.round(daysAgo * HOURS_PER_DAY)}${1000 + Math.floor(Math.random() * 9000)}`;

const route: [afterHours: number, context: string][] = [
  [1, '【成都市】快件已由成都高新营业点揽收'],
  [5, '【成都市】快件已到达成都转运中心'],
  [9, '【成都市】快件已离开成都转运中心，发往下一站'],
  [26, '【收货城市】快件已到达收货城市转运中心'],
  [32, '【收货城市】快递员正在派送，请保持电话畅通'],
  [36, '【收货城市】快件已签收，感谢使用，期待再次为您服务'],
];
const tels: Record<string, string> = { 顺丰速运: '95338', 圆通速递: '95554', 中通快递: '95311', 邮政EMS: '11183' };

/** What the courier knows. A number that somebody has typed may be right, but nothing has happened to it yet. */
export function track(com: string, code: string): LogisticsInfo {
  if (!/^[\dA-Za-z]{8,}$/.test(code)) return { showapi_res_code: -1 };
  const left = code.startsWith(PREFIX) ? Number(code.slice(PREFIX.length, -4)) * HOUR_MS : Date.now();
  const data = route.map(([hours, context]) => ({ at: left + hours * HOUR_MS, context }))
    .filter(({ at }) => at <= Date.now()).reverse()
    .map(({ at, context }) => ({ context, time: timeText((Date.now() - at) / HOUR_MS / HOURS_PER_DAY) }));
  return { showapi_res_code: 0, showapi_res_body: { tel: tels[com] ?? '400-8816-968', dataSize: data.length, data, msg: data.length ? '' : '暂无物流信息，请稍后再查' } };
}
