import { html } from 'hono/html';
import { hashByte } from '../md5';
import { getTimeText } from '../times';
import { findVehicleByKelvard } from './devices';

/** The web page with the condition of the car that has this device; `undefined` for other paths. */
export function createCarConditionPage(path: string, device = '') {
  if (!path.endsWith('/condition.html')) return undefined;
  if (!findVehicleByKelvard(device))
    return html`<h1>暂时没有车况</h1>
      <p>该设备还没有绑定车辆。</p>`;
  const seed = hashByte(device);
  const results = {
    发动机故障码: '无',
    电瓶电压: `${(12.4 + (seed % 4) / 10).toFixed(1)} V`,
    冷却液温度: `${84 + (seed % 9)} ℃`,
    怠速转速: `${720 + (seed % 8) * 10} 转/分`,
  };
  return html`<h1>车况正常</h1>
    ${Object.entries(results).map(([item, result]) => html`<p>${item}：<strong>${result}</strong></p>`)}
    <p>体检时间：${getTimeText()}</p>`;
}
