import type { ClaimVideoSet } from './claim/requests';
import type { ShownFence } from './fence/fence';

declare module '@/engine/events' {
  interface Events {
    locationchange: { type: string; lon: number; lat: number };
    /** The user's position, if known. */
    eye_loaction: { lon?: number; lat?: number };
    /** 0: the panel covers the home's map, 1: it is below the map. */
    changevtlindex: { status: 0 | 1 };
    /** Chosen step of the guide. */
    changeJSt: { index: string };
    /** Centre of the map. `queding` is the fence to draw on it. */
    Mapdingwei: { lon: number; lat: number };
    queding: ShownFence;
    /** Whether tracks are recorded: `run_track` for the header, `run-track` for pages. */
    run_track: { status: boolean | number };
    'run-track': { getTrackSwitch: boolean };
    video_stutas: ClaimVideoSet;
    openlisten: { type: 0 | 1; uuid?: string };
  }
}
