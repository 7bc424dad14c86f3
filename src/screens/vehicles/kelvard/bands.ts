import type { Band } from './requests';

interface SpeedBand { name: string; key: Band; /** The fastest speed that still belongs to it. */ upTo: number; /** On the map. */ line: string; /** In legends and charts. */ dot: string }
export const bands: SpeedBand[] = [
  { name: '低速', key: 'disu', upTo: 40, line: '#339933', dot: 'rgb(0,189,0)' },
  { name: '中速', key: 'zhongsu', upTo: 80, line: '#008AFF', dot: 'rgb(0,163,240)' },
  { name: '高速', key: 'gaosu', upTo: 120, line: '#FFCC33', dot: 'rgb(255,162,0)' },
  { name: '超速', key: 'chaosu', upTo: Infinity, line: '#FF3333', dot: 'rgb(252,99,100)' },
];
export const lineColour = (speed: unknown) => bands.find(({ upTo }) => speed !== undefined && speed !== '' && Number(speed) <= upTo)?.line ?? '#000000';
