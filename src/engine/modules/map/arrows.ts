interface Point { x: number; y: number }

/** Places at even distances along a line on screen, each with the direction that the line has there. */
export function placesAlong(line: Point[], step: number) {
  const places: (Point & { angle: number })[] = [];
  let next = step / 2;
  line.slice(1).forEach((to, i) => {
    const from = line[i]!;
    const [right, down] = [to.x - from.x, to.y - from.y];
    const length = Math.hypot(right, down);
    for (; next <= length && length > 0; next += step) places.push({ x: from.x + right * next / length, y: from.y + down * next / length, angle: Math.atan2(down, right) });
    next -= length;
  });
  return places;
}
