import type { LogisticsInfo } from '@/widget/requests';
import { HOUR_MS, formatTime } from './times';

const HOURS_PER_DAY = 24;
const PREFIX = 'MR';

/** Creates a tracking number. `findTracking` computes the progress from the time in it. */
export const createTrackingNumber = (daysAgo = 0) =>
  `${PREFIX}${Math.floor(Date.now() / HOUR_MS) - Math.round(daysAgo * HOURS_PER_DAY)}${1000 + Math.floor(Math.random() * 9000)}`;

const createSteps = (city: string): [afterHours: number, context: string][] => [
  [1, '【杭州市】快件已由杭州滨江营业点揽收'],
  [5, '【杭州市】快件已到达杭州转运中心'],
  [9, '【杭州市】快件已离开杭州转运中心，发往下一站'],
  [26, `【${city}】快件已到达${city.replace(/市$/, '')}转运中心`],
  [32, `【${city}】快递员正在派送，请保持电话畅通`],
  [36, `【${city}】快件已签收，感谢使用，期待再次为您服务`],
];
const courierPhones: Record<string, string> = {
  顺丰速运: '95338',
  圆通速递: '95554',
  中通快递: '95311',
  邮政EMS: '11183',
};

/** Tracking data of a parcel to `city`. Numbers that users typed have no entries yet. */
export function findTracking(com: string, code: string, city: string): LogisticsInfo {
  if (!/^[\dA-Za-z]{8,}$/.test(code)) return { showapi_res_code: -1 };
  const sentAt = code.startsWith(PREFIX) ? Number(code.slice(PREFIX.length, -4)) * HOUR_MS : Date.now();
  const data = createSteps(city)
    .map(([hours, context]) => ({ timestamp: sentAt + hours * HOUR_MS, context }))
    .filter(({ timestamp }) => timestamp <= Date.now())
    .reverse()
    .map(({ timestamp, context }) => ({
      context,
      time: formatTime(timestamp),
    }));
  return {
    showapi_res_code: 0,
    showapi_res_body: {
      tel: courierPhones[com] ?? '400-8816-968',
      dataSize: data.length,
      data,
      msg: data.length ? '' : '暂无物流信息，请稍后再查',
    },
  };
}
