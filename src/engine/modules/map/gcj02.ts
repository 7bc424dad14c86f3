import type { Position } from '../../phone';

type Corner = [lng: number, lat: number];
/** Rough outline of the mainland, up to 100 km outside the border, so that every border town is included. */
const MAINLAND: Corner[] = [
  [124, 39.4],
  [130.8, 42],
  [131.5, 43.5],
  [131.3, 44.7],
  [133.2, 45],
  [135.9, 48.7],
  [131, 48],
  [131.2, 49.6],
  [128.2, 49.7],
  [126.5, 53],
  [120.5, 54.5],
  [114.4, 47.3],
  [118.7, 47.8],
  [111.8, 45.3],
  [109.8, 42.8],
  [96.3, 43.1],
  [94.8, 45.2],
  [87.6, 49.9],
  [79.1, 45.2],
  [80.7, 43.5],
  [73.2, 39.7],
  [74.7, 35.7],
  [77.9, 35.4],
  [77.7, 31.6],
  [88.3, 26.2],
  [96.2, 28.5],
  [98.6, 26.4],
  [96.9, 24.5],
  [100.2, 20.3],
  [106.5, 22.7],
  [106.4, 21.7],
  [108, 21.4],
  [107.9, 20.3],
  [108.2, 17.8],
  [111, 17.8],
  [117.2, 22.4],
  [120.6, 26],
  [123.5, 30.5],
  [123, 36.5],
];
/** Precise to about 300 m, as these cities border on the mainland's. */
const HONG_KONG: Corner[] = [
  [113.82, 22.15],
  [113.82, 22.4],
  [113.96, 22.475],
  [114.02, 22.5],
  [114.06, 22.515],
  [114.11, 22.532],
  [114.125, 22.535],
  [114.15, 22.55],
  [114.17, 22.562],
  [114.21, 22.556],
  [114.225, 22.549],
  [114.3, 22.565],
  [114.45, 22.56],
  [114.52, 22.4],
  [114.52, 22.15],
];
const MACAU: Corner[] = [
  [113.53, 22.205],
  [113.541, 22.216],
  [113.56, 22.217],
  [113.62, 22.2],
  [113.62, 22.1],
  [113.553, 22.1],
  [113.545, 22.16],
];

/** Point-in-polygon test by ray casting. */
const isInside = ({ lng, lat }: Position, area: Corner[]) =>
  area.filter(([x, y], i) => {
    const [toX, toY] = area.at(i - 1)!;
    return y > lat !== toY > lat && lng < x + ((toX - x) * (lat - y)) / (toY - y);
  }).length %
    2 ===
  1;

const EARTH_RADIUS_M = 6_378_245;
const ECCENTRICITY_SQUARED = 0.006693421622965943;
const { PI, abs, cos, sin, sqrt } = Math;
/** Sum of sine waves: heights in units of 2/3 m, lengths in degrees. */
const sumWaves = (at: number, ...all: [height: number, length: number][]) =>
  all.reduce((sum, [height, length]) => sum + (height * sin((2 * PI * at) / length) * 2) / 3, 0);

/**
 * Converts WGS-84 (GPS, browsers) to GCJ-02, which China's maps use and which is off by up to 700 m. Outside the
 * mainland both are the same.
 */
export function toGcj02(position: Position): Position {
  if (!isInside(position, MAINLAND) || isInside(position, HONG_KONG) || isInside(position, MACAU)) return position;
  const x = position.lng - 105;
  const y = position.lat - 35;
  const both = 0.1 * x * y + sumWaves(x, [20, 1 / 3], [20, 1]);
  const east =
    300 + x + 2 * y + 0.1 * x * x + 0.1 * sqrt(abs(x)) + both + sumWaves(x, [20, 2], [40, 6], [150, 24], [300, 60]);
  const north =
    -100 +
    2 * x +
    3 * y +
    0.2 * y * y +
    0.2 * sqrt(abs(x)) +
    both +
    sumWaves(y, [20, 2], [40, 6], [160, 24], [320, 60]);
  const angle = (position.lat * PI) / 180;
  const round = 1 - ECCENTRICITY_SQUARED * sin(angle) ** 2;
  const metre = 180 / PI / EARTH_RADIUS_M;
  return {
    lng: position.lng + (east * metre * sqrt(round)) / cos(angle),
    lat: position.lat + (north * metre * round ** 1.5) / (1 - ECCENTRICITY_SQUARED),
  };
}
