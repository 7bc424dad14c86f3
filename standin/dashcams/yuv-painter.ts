/** A colour in YUV: brightness and two colour values. */
export type YuvColour = readonly [number, number, number];
export type Point = readonly [x: number, y: number];
export type YuvPainter = ReturnType<typeof createShapePainter>;

/** Converts "#rrggbb" to YUV. */
export function toYuv(hex: string): YuvColour {
  const [r, g, b] = [1, 3, 5].map(at => parseInt(hex.slice(at, at + 2), 16) / 255) as [number, number, number];
  return [
    16 + 65.481 * r + 128.553 * g + 24.966 * b,
    128 - 37.797 * r - 74.203 * g + 112 * b,
    128 + 112 * r - 93.786 * g - 18.214 * b,
  ];
}

/** Pixel font, 5 × 7 dots: two hex digits for each row. */
const pixelFont: Record<string, string> = {
  0: '0e11131519110e',
  1: '040c040404040e',
  2: '0e11010204081f',
  3: '1f02040201110e',
  4: '02060a121f0202',
  5: '1f101e0101110e',
  6: '0608101e11110e',
  7: '1f010204080808',
  8: '0e11110e11110e',
  9: '0e11110f01020c',
  '-': '0000001f000000',
  ':': '000c0c000c0c00',
  F: '1f10101e101010',
  R: '1e11111e141211',
  O: '0e11111111110e',
  N: '11111915131111',
  T: '1f040404040404',
  E: '1f10101e10101f',
  A: '0e1111111f1111',
};

/** Functions to draw on a YUV frame: a brightness plane, then two colour planes of half the width and height. */
export function createShapePainter(frame: Uint8Array, width: number, height: number) {
  const half = width >> 1;
  const luma = width * height;
  const chroma = half * (height >> 1);

  function drawRow(y: number, from: number, to: number, [light, blue, red]: YuvColour) {
    const left = Math.max(0, Math.round(from));
    const right = Math.min(width, Math.round(to));
    if (y < 0 || y >= height || right <= left) return;
    frame.fill(light, y * width + left, y * width + right);
    if (y % 2) return;
    const start = luma + (y >> 1) * half;
    frame.fill(blue, start + (left >> 1), start + ((right + 1) >> 1));
    frame.fill(red, start + chroma + (left >> 1), start + chroma + ((right + 1) >> 1));
  }

  const box = (x: number, y: number, w: number, h: number, fillColour: YuvColour) => {
    for (let row = Math.round(y); row < Math.round(y + h); row++) drawRow(row, x, x + w, fillColour);
  };

  function shape(points: Point[], fillColour: YuvColour) {
    const rows = points.map(([, y]) => y);
    for (let y = Math.max(0, Math.ceil(Math.min(...rows))); y < Math.min(height, Math.max(...rows)); y++) {
      const crossings: number[] = [];
      points.forEach(([x, top], i) => {
        const [nextX, bottom] = points[(i + 1) % points.length]!;
        if (top <= y !== bottom <= y) crossings.push(x + ((y - top) * (nextX - x)) / (bottom - top));
      });
      crossings.sort((a, b) => a - b);
      for (let i = 1; i < crossings.length; i += 2) drawRow(y, crossings[i - 1]!, crossings[i]!, fillColour);
    }
  }

  const CORNERS = 28;
  const oval = (x: number, y: number, w: number, h: number, fillColour: YuvColour) =>
    shape(
      Array.from({ length: CORNERS }, (_, i) => [
        x + w * Math.cos((i * 2 * Math.PI) / CORNERS),
        y + h * Math.sin((i * 2 * Math.PI) / CORNERS),
      ]),
      fillColour,
    );

  function text(words: string, x: number, y: number, dot: number, fillColour: YuvColour) {
    [...words].forEach((character, index) => {
      for (let row = 0; row < 7; row++) {
        const dots = parseInt(pixelFont[character]?.slice(row * 2, row * 2 + 2) ?? '0', 16);
        for (let column = 0; column < 5; column++)
          if ((dots >> (4 - column)) & 1) box(x + (index * 6 + column) * dot, y + row * dot, dot, dot, fillColour);
      }
    });
  }

  return { box, shape, oval, text };
}
