import { onScopeDispose, ref, watch } from 'vue';
import { showAlert } from '@/engine/dialogs';
import { LOST, openSocket, RECEIVED } from '@/engine/modules/socket';
import { usePage } from '@/engine/page';
import { phone } from '@/engine/phone';
import { keepScreenOn } from '@/engine/screen-lock';
import { _vtlj_Api, type CameraId, getLiveVideoUrl, showDeviceRefusal } from '@/widget/script/dashcam/hotspot';
import { createFrameReader } from './frames';

/** Waits for the dashcam: to end the last stream, and to open its port. */
const RESTART_DELAY_MS = 1000;
const PORT_DELAY_MS = 1500;
/** Seconds without a frame until the video counts as stalled, and until it is given up. */
const STALLED_S = 3;
const GIVE_UP_S = 25;
const PHOTO_DELAY_MS = 5000;
const MAX_RETRY_MS = 16_000;

type DrawFrame = (width: number, height: number, frame: Uint8Array) => void;

/** Live video of one of the dashcam's cameras over its Wi-Fi. */
export function useLiveVideo(token: string, draw: DrawFrame) {
  const page = usePage();
  const state = ref<'idle' | 'starting' | 'live'>('idle');
  const camera = ref<CameraId>(0);
  /** The dashcam can't take photos while it sends its picture. */
  const canTakePhoto = ref(true);

  let closeConnection = () => {};
  let cancelTimer = () => {};
  const runLater = (ms: number, callback: () => unknown) => {
    cancelTimer = page.after(ms, callback);
  };
  /** A reply that comes after the video was stopped or restarted is ignored. */
  let lastStartId = 0;
  function closeStream() {
    lastStartId++;
    cancelTimer();
    closeConnection();
    closeConnection = () => {};
  }
  /** Stops the video and shows the play button. Photos are possible again after `photoDelayMs`. */
  function stop(photoDelayMs = 0) {
    closeStream();
    state.value = 'idle';
    if (photoDelayMs)
      runLater(photoDelayMs, () => {
        canTakePhoto.value = true;
      });
    else canTakePhoto.value = true;
  }

  function fail() {
    stop();
    void showAlert('连接异常', '提示');
  }
  /** Counts timer ticks, so that time in the background doesn't count. */
  let stalledSeconds = 0;
  page.repeat(1000, () => {
    if (state.value === 'idle') return;
    stalledSeconds++;
    if (stalledSeconds >= STALLED_S) state.value = 'starting';
    if (stalledSeconds >= GIVE_UP_S) fail();
  });

  function openConnection(url: string, size: number, drawFrame: (frame: Uint8Array) => void) {
    let retryMs = 0;
    const open = () => {
      const read = createFrameReader(size, frame => {
        retryMs = stalledSeconds = 0;
        state.value = 'live';
        drawFrame(frame);
      });
      closeConnection = openSocket(url, (socketState, data) => {
        if (socketState === RECEIVED) return read(data!);
        if (socketState !== LOST) return;
        closeConnection();
        runLater(retryMs, open);
        retryMs = Math.min(MAX_RETRY_MS, retryMs * 2 || RESTART_DELAY_MS);
      });
    };
    open();
  }

  async function requestVideo() {
    const startId = lastStartId;
    const reply = await _vtlj_Api({ act: 'camera', camera_id: camera.value, verify: 1, token }, { loader: false });
    if (startId !== lastStartId) return;
    if (reply.error_code === 0 && reply.port && reply.size) {
      const { port, size, width, height } = reply;
      return runLater(PORT_DELAY_MS, () =>
        openConnection(getLiveVideoUrl(port), size, frame => draw(width, height, frame)),
      );
    }
    if (reply.error_code !== 400) return fail();
    stop();
    showDeviceRefusal(reply);
  }

  function start() {
    closeStream();
    canTakePhoto.value = false;
    stalledSeconds = 0;
    state.value = 'starting';
    runLater(RESTART_DELAY_MS, requestVideo);
  }

  watch(
    () => phone.wifi,
    () => {
      if (state.value !== 'idle') stop();
    },
  );
  watch(
    () => state.value !== 'idle',
    (isOn, _, onCleanup) => {
      if (isOn) onCleanup(keepScreenOn());
    },
  );
  onScopeDispose(closeStream);

  return {
    state,
    camera,
    canTakePhoto,
    play() {
      if (state.value === 'idle') start();
    },
    pause: () => stop(PHOTO_DELAY_MS),
    /** Stops before another page opens. */
    leave: () => stop(),
    switchCamera() {
      camera.value = camera.value ? 0 : 1;
      start();
    },
  };
}
