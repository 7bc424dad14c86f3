import type { TrackDetail } from '@/screens/dashcam/tracks/requests';
import type { DashcamCloud } from '@/widget/script/url';
import { type Handlers, refuse } from '../handlers';
import { calculateDistanceInKm } from '../shops';
import { MINUTE_MS, DAY_MS } from '../times';
import { createResettableRows } from '../world';
import { type Dashcam, findOwnDashcam } from './devices';

type CloudPosition = Dashcam['position'];
const toPosition = ({ long: lng, lat }: CloudPosition) => ({ lng, lat });

let lastId = 0;
/**
 * Creates the cloud's record of a drive. `startedAt` and `endedAt` are in milliseconds, the record's times in seconds.
 */
export function createTrack(
  eye_device_id: string,
  positions: CloudPosition[],
  startedAt: number,
  endedAt: number,
): TrackDetail & { eye_device_id: string } {
  const [start, end] = [positions[0]!, positions.at(-1)!];
  const metres = positions
    .slice(1)
    .reduce((sum, place, i) => sum + calculateDistanceInKm(toPosition(positions[i]!), toPosition(place)) * 1000, 0);
  return {
    request_id: `track-${++lastId}`,
    eye_device_id,
    start_time: Math.floor(startedAt / 1000),
    end_time: Math.floor(endedAt / 1000),
    start_long: start.long,
    start_lat: start.lat,
    end_long: end.long,
    end_lat: end.lat,
    stroke_position: {
      rows: positions.map(({ long, lat }) => ({ location: `${long},${lat}` })),
      distance: Math.round(metres),
    },
  };
}

/** Legs of a drive as steps [east, north]. */
const legs = [
  [0, 6],
  [5, 0],
  [0, 4],
  [7, 0],
  [0, 9],
  [-3, 0],
  [0, 3],
] as const;
const STEP = 0.0011;
function createRoute(from: CloudPosition, routeIndex: number) {
  const positions = [from];
  legs.slice(0, 3 + (routeIndex % 5)).forEach(([east, north]) => {
    const steps = Math.max(Math.abs(east), north);
    for (let step = 0; step < steps; step++) {
      const { long, lat } = positions.at(-1)!;
      positions.push({
        long: Number((long + Math.sign(east) * STEP).toFixed(6)),
        lat: Number((lat + Math.sign(north) * STEP).toFixed(6)),
      });
    }
  });
  return positions;
}

const HOME = { long: 104.0712, lat: 30.5746 };
const TRACK_COUNT = 11;
/** Drives to work and back, the newest first. One lacks its end position. */
export const tracks = createResettableRows(() => {
  lastId = 0;
  return Array.from({ length: TRACK_COUNT }, (_, i) => {
    const positions = createRoute(HOME, Math.floor(i / 2));
    const evening = i % 2 === 0;
    const from = new Date(Date.now() - (1 + Math.floor(i / 2)) * DAY_MS).setHours(evening ? 18 : 8, 5 + i, 12, 0);
    const createdTrack = createTrack(
      'eye-1',
      evening ? positions.reverse() : positions,
      from,
      from + (positions.length + i) * MINUTE_MS,
    );
    return i === 2 ? { ...createdTrack, end_long: undefined, end_lat: undefined } : createdTrack;
  });
});

export const trackHandlers = {
  'v2/Device/stroke': (fields, { user }) => {
    if (!findOwnDashcam(user, fields.eye_device_id)) return refuse('没有找到这台记录仪');
    const ownTracks = tracks.filter(({ eye_device_id }) => eye_device_id === fields.eye_device_id);
    if ('request_id' in fields)
      return ownTracks.find(({ request_id }) => request_id === fields.request_id) ?? refuse('没有找到该轨迹');
    const rows = ownTracks.slice(Number(fields.offset), Number(fields.offset) + Number(fields.limit));
    return { total: rows.length, rows: rows.map(({ stroke_position: _way, ...row }) => row) };
  },
  'DELETE v2/Device/stroke': ({ eye_device_id, request_id }, { user }) => {
    const index = tracks.findIndex(one => one.request_id === request_id && one.eye_device_id === eye_device_id);
    if (!findOwnDashcam(user, eye_device_id) || index < 0) return refuse('没有找到该轨迹');
    tracks.splice(index, 1);
    return {};
  },
} satisfies Partial<Handlers<DashcamCloud>>;
