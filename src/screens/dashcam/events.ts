import type { ClaimVideoSet } from './claim/requests';
import type { FenceShown } from './fence/fence';

declare module '@/engine/events' {
  interface Events {
    locationchange: { type: string; lon: number; lat: number };
    /** Where the user is, if that is known. */
    eye_loaction: { lon?: number; lat?: number };
    /** 1: the panel has opened over the home's map, 0: it has closed. */
    changevtlindex: { status: 0 | 1 };
    /** The step of the introduction. */
    changeJSt: { index: string };
    /** The middle of the fence's map, and the fence that it shows. */
    Mapdingwei: { lon: number; lat: number };
    queding: FenceShown;
    /** Whether tracks are recorded: for the switch in the header, and for the settings. */
    run_track: { status: boolean | number };
    'run-track': { getTrackSwitch: boolean };
    video_stutas: ClaimVideoSet;
    openlisten: { type: 0 | 1; uuid?: string };
  }
}
