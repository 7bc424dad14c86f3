const WIDTH = 640;
const HEIGHT = 480;

/** Test picture in NV21 (luma, then V/U pairs): eight colour bars over a grey ramp. */
export function createNv21TestPicture() {
  const bars = [
    [235, 128, 128],
    [210, 16, 146],
    [170, 166, 16],
    [145, 54, 34],
    [106, 202, 222],
    [81, 90, 240],
    [41, 240, 110],
    [16, 128, 128],
  ] as const;
  const frame = new Uint8Array(WIDTH * HEIGHT * 1.5);
  const ramp = (HEIGHT * 3) / 4;
  for (let y = 0; y < HEIGHT; y++)
    for (let x = 0; x < WIDTH; x++) {
      const [light, u, v] = y < ramp ? bars[Math.floor((x * 8) / WIDTH)]! : [16 + (x * 219) / WIDTH, 128, 128];
      frame[y * WIDTH + x] = light;
      if (y % 2 || x % 2) continue;
      const pair = WIDTH * HEIGHT + (y / 2) * WIDTH + x;
      frame[pair] = v;
      frame[pair + 1] = u;
    }
  return frame;
}

/** Converts NV21 to planar YUV, as `WebglScreen` needs it. */
export function nv21ToYUV420P(width: number, height: number, data: Uint8Array) {
  const planes = data.slice();
  const luma = width * height;
  const chroma = luma / 4;
  for (let pair = 0; pair < chroma; pair++) {
    planes[luma + pair] = data[luma + 2 * pair + 1]!;
    planes[luma + chroma + pair] = data[luma + 2 * pair]!;
  }
  return planes;
}
