import { colours, placeAt, drawBackground, type Size, drawText, lighten } from './svg';

const CAMERA =
  '<rect width="136" height="72" rx="18" fill="#2b3a55"/><rect x="5" y="5" width="126" height="62" rx="14" fill="#3a4b6b"/><circle cx="46" cy="36" r="25" fill="#1d2433"/><circle cx="46" cy="36" r="17" fill="#1c87ff"/><circle cx="40" cy="29" r="4.500" fill="#fff" opacity=".8"/><rect x="82" y="18" width="38" height="24" rx="4" fill="#1d2433"/>';
const PHONE =
  '<rect width="70" height="130" rx="12" fill="#1d2433"/><rect x="5" y="10" width="60" height="106" rx="4" fill="#fff"/><path d="M20 62a22 22 0 0 1 30 0M26 70a13 13 0 0 1 18 0" fill="none" stroke="#1c87ff" stroke-width="5" stroke-linecap="round"/><circle cx="35" cy="79" r="4" fill="#1c87ff"/>';

/** One step of the dashcam's guide: "guide/3-连接热点.png". */
export function drawGuideStep(size: Size, name: string) {
  const [number = '', title = ''] = name.replace(/^.*\/|\.\w+$/g, '').split('-');
  const { width, height } = size;
  const colour = colours.blue;
  return (
    drawBackground(size, lighten(colour, 0.75), lighten(colour, 0.9)) +
    `<circle cx="${width / 2}" cy="90" r="40" fill="${colour}"/>` +
    drawText(number, width / 2, 106, 44, '#fff', 'font-weight="700" text-anchor="middle"') +
    drawText(title, width / 2, 190, 34, '#1d2433', 'font-weight="600" text-anchor="middle"') +
    placeAt(width * 0.086, height * 0.5, 1.8, CAMERA) +
    placeAt(width * 0.666, height * 0.42, 1.7, PHONE)
  );
}
