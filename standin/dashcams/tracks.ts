import type { TrackDetail } from '@/screens/dashcam/tracks/requests';
import type { DashcamCloud } from '@/widget/script/url';
import { type Answers, refuse } from '../answers';
import { kilometres } from '../merchants';
import { table } from '../world';
import { type Dashcam, DAY_MS, ownDashcam } from './world';

type Place = Dashcam['place'];
const spot = ({ long: lng, lat }: Place) => ({ lng, lat });

let last = 0;
/** What the cloud makes of a drive, with its times in milliseconds. */
export function track(eye_device_id: string, way: Place[], from: number, to: number): TrackDetail & { eye_device_id: string } {
  const [start, end] = [way[0]!, way.at(-1)!];
  const metres = way.slice(1).reduce((sum, place, i) => sum + kilometres(spot(way[i]!), spot(place)) * 1000, 0);
  return {
    request_id: `track-${++last}`, eye_device_id, start_time: Math.floor(from / 1000), end_time: Math.floor(to / 1000),
    start_long: start.long, start_lat: start.lat, end_long: end.long, end_lat: end.lat,
    stroke_position: { rows: way.map(({ long, lat }) => ({ location: `${long},${lat}` })), distance: Math.round(metres) },
  };
}

/** Along the streets: to the north and to the east in turns. */
const legs = [[0, 6], [5, 0], [0, 4], [7, 0], [0, 9], [-3, 0], [0, 3]] as const;
const STEP = 0.0011;
function streets(from: Place, turn: number) {
  const way = [from];
  legs.slice(0, 3 + turn % 5).forEach(([east, north]) => {
    const steps = Math.max(Math.abs(east), north);
    for (let step = 0; step < steps; step++) {
      const { long, lat } = way.at(-1)!;
      way.push({ long: Number((long + Math.sign(east) * STEP).toFixed(6)), lat: Number((lat + Math.sign(north) * STEP).toFixed(6)) });
    }
  });
  return way;
}

const HOME = { long: 104.0712, lat: 30.5746 };
const TRACKS = 11, MINUTE_MS = 60_000;
/** The newest first: to work in the morning and back in the evening. On one of them the position was lost on the way. */
export const tracks = table(() => {
  last = 0;
  return Array.from({ length: TRACKS }, (_, i) => {
    const way = streets(HOME, Math.floor(i / 2));
    const evening = i % 2 === 0;
    const from = new Date(Date.now() - (1 + Math.floor(i / 2)) * DAY_MS).setHours(evening ? 18 : 8, 5 + i, 12, 0);
    const made = track('eye-1', evening ? way.reverse() : way, from, from + (way.length + i) * MINUTE_MS);
    return i === 2 ? { ...made, end_long: undefined, end_lat: undefined } : made;
  });
});

export const trackAnswers = {
  'v2/Device/stroke': (asked, { user }) => {
    if (!ownDashcam(user, asked.eye_device_id)) return refuse('没有找到这台记录仪');
    const own = tracks.filter(({ eye_device_id }) => eye_device_id === asked.eye_device_id);
    if ('request_id' in asked) return own.find(({ request_id }) => request_id === asked.request_id) ?? refuse('没有找到该轨迹');
    const rows = own.slice(Number(asked.offset), Number(asked.offset) + Number(asked.limit));
    return { total: rows.length, rows: rows.map(({ stroke_position: _way, ...row }) => row) };
  },
  'DELETE v2/Device/stroke': ({ eye_device_id, request_id }, { user }) => {
    const found = tracks.findIndex(one => one.request_id === request_id && one.eye_device_id === eye_device_id);
    if (!ownDashcam(user, eye_device_id) || found < 0) return refuse('没有找到该轨迹');
    tracks.splice(found, 1);
    return {};
  },
} satisfies Partial<Answers<DashcamCloud>>;
