import { onScopeDispose, ref, watch } from 'vue';
import { showAlert } from '@/engine/dialogs';
import { LOST, openSocket, RECEIVED } from '@/engine/modules/socket';
import { usePage } from '@/engine/page';
import { phone } from '@/engine/phone';
import { _vtlj_Api, type CameraId, liveAddress, tellDeviceRefusal } from '@/widget/script/dashcam/device';
import { frameReader } from './frames';

/** The dashcam ends one picture before it can begin the next, and opens its port a while after it has agreed. */
const COMMAND_MS = 1000, LINE_MS = 1500;
/** Without a new frame for so long the picture is no longer live, and then none is to be expected. */
const STILL_S = 3, GIVE_UP_S = 25;
const PHOTO_MS = 5000;
const LONGEST_PAUSE_MS = 16_000;

type Draw = (width: number, height: number, frame: Uint8Array) => void;

/** The live picture of one of the dashcam's cameras, from the tap that starts it to the one that stops it. */
export function useLivePicture(token: string, draw: Draw) {
  const page = usePage();
  const state = ref<'idle' | 'starting' | 'live'>('idle');
  const camera = ref<CameraId>(0);
  /** The dashcam can't take photos while it sends its picture. */
  const canTakePhoto = ref(true);

  let closeLine = () => {};
  /** What is still to come of this start. */
  let pending: (() => void)[] = [];
  const later = (ms: number, work: () => unknown) => { pending.push(page.after(ms, work)); };
  function end() {
    for (const cancel of pending) cancel();
    pending = [];
    closeLine();
    closeLine = () => {};
  }
  /** Back to the play icon. */
  function stop(photosAfter = 0) {
    end();
    state.value = 'idle';
    if (photosAfter) later(photosAfter, () => { canTakePhoto.value = true; }); else canTakePhoto.value = true;
  }

  function fail() {
    stop();
    void showAlert('连接异常', '提示');
  }
  /** Ticks, not the clock: an app that wakes up has missed nothing yet. */
  let secondsStill = 0;
  page.repeat(1000, () => {
    if (state.value === 'idle') return;
    secondsStill++;
    if (secondsStill >= STILL_S) state.value = 'starting';
    if (secondsStill >= GIVE_UP_S) fail();
  });

  function openLine(address: string, size: number, drawFrame: (frame: Uint8Array) => void) {
    let pause = 0;
    const open = () => {
      const read = frameReader(size, frame => {
        pause = secondsStill = 0;
        state.value = 'live';
        drawFrame(frame);
      });
      closeLine = openSocket(address, (report, data) => {
        if (report === RECEIVED) return read(data!);
        if (report !== LOST) return;
        closeLine();
        later(pause, open);
        pause = Math.min(LONGEST_PAUSE_MS, pause * 2 || COMMAND_MS);
      });
    };
    open();
  }

  async function askForPicture() {
    const started = pending;
    const reply = await _vtlj_Api('', { act: 'camera', camera_id: camera.value, verify: 1, token }, 'NO');
    // Meanwhile it was stopped, or another one begun.
    if (started !== pending) return;
    if (reply.error_code === 0 && reply.port && reply.size) {
      const { port, size, width, height } = reply;
      return later(LINE_MS, () => openLine(liveAddress(port), size, frame => draw(width, height, frame)));
    }
    if (reply.error_code !== 400) return fail();
    stop();
    tellDeviceRefusal(reply);
  }

  function start() {
    end();
    canTakePhoto.value = false;
    secondsStill = 0;
    state.value = 'starting';
    later(COMMAND_MS, askForPicture);
  }

  watch(() => phone.wifi, () => { if (state.value !== 'idle') stop(); });
  onScopeDispose(end);

  return {
    state, camera, canTakePhoto,
    play() { if (state.value === 'idle') start(); },
    pause: () => stop(PHOTO_MS),
    /** For a page that goes on to another one. */
    leave: () => stop(),
    switchCamera() {
      camera.value = camera.value ? 0 : 1;
      start();
    },
  };
}
