/** The street that the dashcams film, drawn frame by frame. */
import { type YuvColour, toYuv, type YuvPainter, createShapePainter, type Point } from './yuv-painter';

export interface Scene {
  camera: 0 | 1;
  /** How long the car has been driving. */
  seconds: number;
  evening?: boolean;
  /** Metres to the car in front; if set, its brake lights are on. */
  gap?: number;
  /** Written over the picture. */
  label?: string;
}

const palettes = {
  day: {
    sky: ['#7fbdf0', '#a3d1f5', '#c8e4f9', '#e9f4fc'],
    far: '#a9bcd3',
    grass: '#8fb489',
    road: '#59616f',
    kerb: '#aab2bf',
    houses: ['#d9c3a5', '#b9c7d8', '#c98f7a', '#e3ddd0', '#93a7bd'],
    side: '#7d8aa0',
    glass: '#5f7fa3',
    tree: '#4f8f5b',
  },
  evening: {
    sky: ['#2c3160', '#5b4a7d', '#a9617b', '#f0a06a'],
    far: '#544f78',
    grass: '#3c4a4c',
    road: '#363a48',
    kerb: '#646878',
    houses: ['#5a5478', '#474a6b', '#6b5670', '#51597a', '#3f4565'],
    side: '#2f3252',
    glass: '#f7d27a',
    tree: '#2c4a48',
  },
};
const WHITE = toYuv('#ffffff');
const INK = toYuv('#1d2433');

const SPEED_METRES_PER_S = 12;
const SIGHT_METRES = 90;
/** Distances to things that repeat along the road, the farthest first; `number` stays with each of them. */
const repeatAlongRoad = (every: number, drivenMetres: number) =>
  Array.from({ length: Math.ceil(SIGHT_METRES / every) }, (_, i) => ({
    number: Math.floor(drivenMetres / every) + i + 1,
    distance: (i + 1) * every - (drivenMetres % every),
  })).reverse();

/** Perspective: maps metres to the right, above the road and ahead to a point on the picture. */
const createProjection =
  (middle: number, horizon: number, size: number) =>
  (x: number, up: number, distance: number): Point => [
    middle + (size * x) / distance,
    horizon + (size * (1.35 - up)) / distance,
  ];

function drawStreet(
  { box, shape, oval }: YuvPainter,
  width: number,
  horizon: number,
  { seconds, evening }: Scene,
  zoom = 0.85,
) {
  const palette = palettes[evening ? 'evening' : 'day'];
  const project = createProjection(width / 2, horizon, width * zoom);
  const drivenMetres = seconds * SPEED_METRES_PER_S;
  palette.sky.forEach((shade, i) => box(0, (horizon * i) / 4, width, horizon / 4 + 1, toYuv(shade)));
  for (let i = 0; i < 14; i++)
    box(
      (width * i) / 14,
      horizon - ((14 + ((i * 37) % 23)) * width) / 640,
      width / 14 + 1,
      (60 * width) / 640,
      toYuv(palette.far),
    );
  box(0, horizon, width, width, toYuv(palette.grass));
  const flat = (left: number, right: number, near: number, distance: number) => [
    project(left, 0, distance),
    project(right, 0, distance),
    project(right, 0, near),
    project(left, 0, near),
  ];
  shape(flat(-6.2, 6.2, 1.5, 400), toYuv(palette.kerb));
  shape(flat(-5.2, 5.2, 1.5, 400), toYuv(palette.road));
  for (const edge of [-4.9, 4.8]) shape(flat(edge, edge + 0.12, 1.5, 200), WHITE);
  for (const { distance } of repeatAlongRoad(9, drivenMetres))
    for (const lane of [-1.75, 1.65])
      if (distance > 3) shape(flat(lane, lane + 0.13, Math.max(1.5, distance - 3.5), distance), WHITE);

  for (const { number, distance } of repeatAlongRoad(15, drivenMetres))
    for (const side of [-1, 1]) {
      const kind = number * 7 + (side > 0 ? 3 : 0);
      const houseHeight = 7 + ((kind * 5) % 11);
      const near = Math.max(1.2, distance - 11);
      const front = side * 10;
      const back = side * 26;
      shape(
        [
          project(front, 0, near),
          project(front, houseHeight, near),
          project(front, houseHeight, distance),
          project(front, 0, distance),
        ],
        toYuv(palette.side),
      );
      shape(
        [
          project(front, 0, near),
          project(front, houseHeight, near),
          project(back, houseHeight, near),
          project(back, 0, near),
        ],
        toYuv(palette.houses[kind % 5]!),
      );
      for (let floor = 1.6; floor < houseHeight - 1.5; floor += 3)
        for (let at = 1.5; at < 12; at += 3.2) {
          const [[x, y], [toX, toY]] = [
            project(front + side * at, floor + 1.5, near),
            project(front + side * (at + 1.7), floor, near),
          ];
          if (!evening || (kind + floor * 2 + at) % 3 > 0.9)
            box(Math.min(x, toX), y, Math.abs(toX - x), toY - y, toYuv(palette.glass));
        }
      if (distance < 4) continue;
      const [[x, ground], [, crown]] = [project(side * 7.8, 0, distance), project(side * 7.8, 3.6, distance)];
      const size = (width * zoom) / distance;
      box(x - size * 0.1, crown, size * 0.2, ground - crown, toYuv('#6b5344'));
      oval(x, crown, size * 1.3, size * 1.6, toYuv(palette.tree));
    }
  return project;
}

function drawCarAhead(
  { box, shape, oval }: YuvPainter,
  project: ReturnType<typeof createProjection>,
  gap: number,
  brakes: boolean,
) {
  const at = (x: number, up: number) => project(x, up, gap);
  const bar = (x: number, up: number, w: number, h: number, fillColour: YuvColour) => {
    const [[left, top], [right, bottom]] = [at(x, up + h), at(x + w, up)];
    box(left, top, right - left, bottom - top, fillColour);
  };
  oval(
    at(0, 0.08)[0],
    at(0, 0.08)[1],
    (at(1, 0)[0] - at(0, 0)[0]) * 1.05,
    at(0, 0)[1] - at(0, 0.2)[1],
    toYuv('#2b303c'),
  );
  for (const wheel of [-0.82, 0.56]) bar(wheel, 0, 0.26, 0.5, INK);
  shape([at(-0.68, 1.5), at(0.68, 1.5), at(0.88, 0.95), at(-0.88, 0.95)], toYuv('#2a5fb8'));
  shape([at(-0.6, 1.43), at(0.6, 1.43), at(0.76, 1), at(-0.76, 1)], toYuv('#26344d'));
  shape(
    [at(-0.88, 0.97), at(0.88, 0.97), at(0.92, 0.6), at(0.88, 0.28), at(-0.88, 0.28), at(-0.92, 0.6)],
    toYuv('#2f6fe0'),
  );
  bar(-0.88, 0.28, 1.76, 0.14, toYuv('#1f4b99'));
  for (const lamp of [-0.86, 0.56]) bar(lamp, 0.72, 0.3, 0.14, toYuv(brakes ? '#ff3b30' : '#8e2622'));
  bar(-0.24, 0.52, 0.48, 0.15, WHITE);
  bar(-0.2, 0.55, 0.4, 0.09, toYuv('#1c5fd0'));
}

/** Draws the car's inside, with the street in the rear window. */
function drawInside(painter: YuvPainter, width: number, height: number, scene: Scene) {
  const { box, shape, oval } = painter;
  const x = (part: number) => part * width;
  const y = (part: number) => part * height;
  drawStreet(painter, width, y(0.4), { ...scene, seconds: 100_000 - scene.seconds }, 0.5);
  const cabin = toYuv('#2a2e39');
  const seat = toYuv('#3a3f4e');
  const skin = toYuv('#e9bd98');
  const drawPolygon = (points: Point[], fillColour: YuvColour) =>
    shape(
      points.map(([a, b]) => [x(a), y(b)]),
      fillColour,
    );
  box(0, 0, width, y(0.2), toYuv('#4a4f5e'));
  drawPolygon(
    [
      [0, 0.58],
      [1, 0.58],
      [1, 1],
      [0, 1],
    ],
    cabin,
  );
  drawPolygon(
    [
      [0.2, 0.19],
      [0.27, 0.19],
      [0.2, 0.6],
      [0.11, 0.6],
    ],
    cabin,
  );
  drawPolygon(
    [
      [0.73, 0.19],
      [0.8, 0.19],
      [0.89, 0.6],
      [0.8, 0.6],
    ],
    cabin,
  );
  drawPolygon(
    [
      [0.24, 0.55],
      [0.76, 0.55],
      [0.86, 0.8],
      [0.14, 0.8],
    ],
    toYuv('#535a6d'),
  );
  const sway = Math.sin(scene.seconds * 1.7) * 0.004;
  for (const [middle, isOccupied] of [
    [0.23, false],
    [0.77, true],
  ] as const) {
    oval(x(middle), y(0.47), x(0.065), y(0.085), seat);
    drawPolygon(
      [
        [middle - 0.15, 0.66],
        [middle - 0.1, 0.57],
        [middle + 0.1, 0.57],
        [middle + 0.15, 0.66],
        [middle + 0.17, 1],
        [middle - 0.17, 1],
      ],
      seat,
    );
    if (!isOccupied) continue;
    drawPolygon(
      [
        [middle - 0.14, 0.82],
        [middle - 0.06, 0.72],
        [middle + 0.06, 0.72],
        [middle + 0.14, 0.82],
        [middle + 0.16, 1],
        [middle - 0.16, 1],
      ],
      toYuv('#3f7fd0'),
    );
    box(x(middle - 0.022 + sway), y(0.64), x(0.044), y(0.1), skin);
    oval(x(middle + sway), y(0.53), x(0.068), y(0.125), toYuv('#2b2f3a'));
    oval(x(middle + sway), y(0.565), x(0.057), y(0.105), skin);
    for (const eye of [-0.021, 0.021]) oval(x(middle + sway + eye), y(0.555), x(0.006), y(0.009), INK);
    drawPolygon(
      [
        [middle + 0.05, 0.73],
        [middle + 0.075, 0.74],
        [middle - 0.07, 1],
        [middle - 0.11, 1],
      ],
      cabin,
    );
  }
}

export function drawYuvFrame(width: number, height: number, scene: Scene) {
  const frame = new Uint8Array(width * height * 1.5);
  const painter = createShapePainter(frame, width, height);
  const { camera, seconds, gap, label } = scene;
  if (camera) drawInside(painter, width, height, scene);
  else {
    const project = drawStreet(painter, width, height * 0.47, scene);
    drawCarAhead(
      painter,
      project,
      gap ?? 11 + 2.5 * Math.sin(seconds * 0.6),
      gap !== undefined || Math.sin(seconds * 0.6) < -0.7,
    );
    painter.shape(
      [
        [0, height],
        [width * 0.12, height * 0.95],
        [width * 0.88, height * 0.95],
        [width, height],
      ],
      toYuv('#262a35'),
    );
  }
  if (label) {
    const dot = width / 320;
    painter.box(dot * 5, dot * 5, (label.length * 6 + 5) * dot, dot * 13, INK);
    painter.text(label, dot * 8, dot * 8, dot, WHITE);
  }
  return frame;
}
