interface Point { x: number; y: number }

/** Points at even distances along a line, each with the line's direction there. */
export function pointsAlong(line: Point[], step: number) {
  const points: (Point & { angle: number })[] = [];
  let distanceToNext = step / 2;
  line.slice(1).forEach((to, i) => {
    const from = line[i]!;
    const [dx, dy] = [to.x - from.x, to.y - from.y];
    const length = Math.hypot(dx, dy);
    for (; distanceToNext <= length && length > 0; distanceToNext += step) points.push({ x: from.x + dx * distanceToNext / length, y: from.y + dy * distanceToNext / length, angle: Math.atan2(dy, dx) });
    distanceToNext -= length;
  });
  return points;
}
