import { onScopeDispose, ref, shallowRef } from 'vue';
import { showAlert } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';
import { keepPageContext } from '@/engine/page-context';
import { EXPECTED_MESSAGE_TYPES, isListeningToDashcams } from '@/widget/script/dashcam/mqtt';
import { _hideLoader, _showLoader, _showToast } from '@/widget/script/tk';
import { _getVtlApi } from '@/widget/script/url';
import type { MessageParam, StreamName } from './requests';

/** Timeout for the start of a live stream. */
const START_TIMEOUT_MS = 30_000;
/** Maximum wait for MQTT: right after the app's start it isn't connected yet, and `live_start` would be lost. */
const MQTT_TIMEOUT_MS = 8000;
const POLL_MS = 200;
async function waitForMqtt(isCancelled: () => boolean) {
  for (let waited = 0; !isListeningToDashcams() && waited < MQTT_TIMEOUT_MS && !isCancelled(); waited += POLL_MS)
    await new Promise(resolve => {
      setTimeout(resolve, POLL_MS);
    });
}

/** `broken`: the stream goes on, but doesn't reach this phone. */
type LiveState = 'starting' | 'live' | 'missing' | 'over' | 'broken';

/** Live video of a dashcam through the cloud. It uses the SIM card's data while it runs. */
export function useLiveStream({ request_id, eye_device_id }: MessageParam) {
  const page = usePage();
  const state = ref<LiveState>('starting');
  /** Why the cloud has refused the stream that is `missing`; empty if it didn't say. */
  const refusal = ref('');
  /** A new `id` restarts the player. */
  const playback = shallowRef<{ url: string; id: number }>();
  let streamName: StreamName = { app_name: '', stream_name: '' };
  let pendingRequest: Promise<unknown> | undefined;
  let isSwitching = false;
  let hasLeft = false;
  let stopWaiting = () => {};

  function finishSwitch(hasSwitched: boolean) {
    isSwitching = false;
    _hideLoader();
    if (!hasSwitched) _showToast('切换摄像头失败');
  }
  /** Ends the wait for a stream: the first one, or the other camera's. */
  function finishStart(hasStarted: boolean, reason = '') {
    stopWaiting();
    if (isSwitching) finishSwitch(hasStarted);
    else if (!hasStarted) {
      state.value = 'missing';
      refusal.value = reason;
    }
  }
  function startTimer() {
    stopWaiting();
    stopWaiting = page.after(START_TIMEOUT_MS, () => finishStart(false));
  }

  async function requestStream() {
    await keepPageContext(waitForMqtt(() => hasLeft));
    if (hasLeft) return;
    const reply = await _getVtlApi('POST Device/requestLive', { request_id, eye_device_id }, { loader: false });
    if (reply?.code !== 200) return finishStart(false, reply?.msg || reply?.body?.msg);
    if (!reply.data?.live_info) return finishStart(false);
    const { app_name, stream_name } = reply.data.live_info;
    streamName = { app_name, stream_name };
    sendEvent('mqttmesstype', { type: EXPECTED_MESSAGE_TYPES.liveVideo, ...streamName });
  }

  function start() {
    if (hasLeft) return;
    state.value = 'starting';
    startTimer();
    pendingRequest = requestStream();
  }
  const play = (url: string) => {
    playback.value = { url, id: (playback.value?.id ?? 0) + 1 };
    state.value = 'live';
  };

  async function switchCamera() {
    if (isSwitching) return;
    isSwitching = true;
    _showLoader('摄像头切换中');
    startTimer();
    const reply = await _getVtlApi('PATCH Device/switchCamera', { eye_device_id }, { loader: false, changes: [] });
    if (reply?.code === 200) pendingRequest = requestStream();
    else finishStart(false);
  }

  /** Ends once the stream that ran when the app went to the background has ended. */
  let pausedStream: Promise<void> | undefined;
  page.listen('live_start', async newStream => {
    if (pausedStream) return;
    const reply = await _getVtlApi('PATCH common/liveWatch', newStream, { loader: false });
    if (hasLeft) return;
    const url = reply?.code === 200 ? reply.data?.live_info?.live_url : undefined;
    finishStart(Boolean(url));
    if (url) play(url);
    else if (reply?.msg) void showAlert(reply.msg, '提示');
  });
  page.listen('live_close', ({ type }) => {
    if (type === 2) return leave();
    // An earlier stream has ended, and the next one is on its way.
    if (isSwitching || state.value === 'starting') return;
    stopWaiting();
    state.value = 'over';
    void showAlert('直播已结束', '提示');
  });

  /** Stops the video, and tells the cloud that watching has ended. */
  async function stopWatching() {
    stopWaiting();
    if (isSwitching) _hideLoader();
    isSwitching = false;
    playback.value = undefined;
    // A pending request first has to return the stream's name.
    await pendingRequest;
    void _getVtlApi(
      'PATCH common/liveWatch',
      { status: 2, ...streamName, protocol: '' },
      { loader: false, isSilent: true },
    );
  }
  /** Ends the stream once, also when another message replaces this one. */
  async function leave() {
    if (hasLeft) return;
    hasLeft = true;
    await stopWatching();
  }
  onScopeDispose(leave);

  // In the background nobody watches, and after a sleep the stream has ended without a word.
  page.listen('pause', () => {
    if (hasLeft || !pendingRequest || state.value === 'missing' || state.value === 'over') return;
    state.value = 'starting';
    pausedStream = stopWatching();
  });
  page.listen('resume', async () => {
    const endedStream = pausedStream;
    await page.runTask(async () => endedStream);
    // The app may have been left and resumed again meanwhile.
    if (!endedStream || endedStream !== pausedStream) return;
    pausedStream = undefined;
    start();
  });

  return {
    state,
    refusal,
    playback,
    start,
    switchCamera,
    markBroken: () => {
      if (state.value === 'live') state.value = 'broken';
    },
    retry: () => {
      if (state.value === 'broken') play(playback.value!.url);
      else start();
    },
  };
}
