/*
 * Holds the speed bands with their colours and finds the map colour of a speed.
 */
import type { SpeedBandKey } from './requests';

interface SpeedBand {
  name: string;
  key: SpeedBandKey;
  maxKmh: number;
  mapColour: string;
  chartColour: string;
}
/**
 * Keep the limits rising, since the first match wins: 40 is 低速, 40.5 is 中速. Infinity catches the
 * rest.
 */
export const speedBands: SpeedBand[] = [
  { name: '低速', key: 'disu', maxKmh: 40, mapColour: '#339933', chartColour: 'rgb(0,189,0)' },
  { name: '中速', key: 'zhongsu', maxKmh: 80, mapColour: '#008AFF', chartColour: 'rgb(0,163,240)' },
  { name: '高速', key: 'gaosu', maxKmh: 120, mapColour: '#FFCC33', chartColour: 'rgb(255,162,0)' },
  { name: '超速', key: 'chaosu', maxKmh: Infinity, mapColour: '#FF3333', chartColour: 'rgb(252,99,100)' },
];
export const getSpeedColour = (speed: unknown) =>
  speedBands.find(({ maxKmh }) => speed !== undefined && speed !== '' && Number(speed) <= maxKmh)?.mapColour ??
  '#000000';
