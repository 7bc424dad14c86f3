import { request } from '../http';
import { phone } from '../phone';
import { visitPartner } from './partner';

/** The system's Wi-Fi settings, with the networks in range. The phone joins the one that the person taps. */
export async function openWifiSettings() {
  const { reply } = await request<string[]>({ url: '/hotspot/networks', method: 'GET', nearby: true });
  const inRange = Array.isArray(reply) ? reply : [];
  const endings: Record<string, string | undefined> = Object.fromEntries(inRange.map(name => [name, name]));
  if (phone.wifi) endings['断开当前网络'] = '';
  endings['返回'] = undefined;
  const state = phone.wifi ? `已连接 ${phone.wifi}` : '未连接';
  const chosen = await visitPartner('WLAN 设置', inRange.length ? state : '请在手机的系统设置里连接记录仪的热点', endings);
  if (chosen !== undefined) phone.wifi = chosen;
}
