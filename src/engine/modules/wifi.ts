import { request } from '../http';
import { phone } from '../phone';
import { simulateApp } from './simulated-app';

/** Simulates the system's Wi-Fi settings: the user picks a network in range. */
export async function openWifiSettings() {
  const { reply } = await request<string[]>({ url: '/hotspot/networks', method: 'GET', worksOffline: true });
  const inRange = Array.isArray(reply) ? reply : [];
  const resultsByButton: Record<string, string | undefined> = Object.fromEntries(inRange.map(name => [name, name]));
  if (phone.wifi) resultsByButton['断开当前网络'] = '';
  resultsByButton['返回'] = undefined;
  const state = phone.wifi ? `已连接 ${phone.wifi}` : '未连接';
  const chosen = await simulateApp(
    'WLAN 设置',
    inRange.length ? state : '请在手机的系统设置里连接记录仪的热点',
    resultsByButton,
  );
  if (chosen !== undefined) phone.wifi = chosen;
}
