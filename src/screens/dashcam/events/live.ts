import { onScopeDispose, ref, shallowRef } from 'vue';
import { showAlert } from '@/engine/dialogs';
import { sendEvent } from '@/engine/events';
import { usePage } from '@/engine/page';
import { isListening } from '@/widget/script/dashcam/mqtt';
import { _hideLoader, _showLoader, _showToast } from '@/widget/script/tk';
import { _getVtlApi } from '@/widget/script/url';
import type { EventParam, StreamName } from './requests';

/** How long a dashcam may take until its picture is there. */
const PATIENCE_MS = 30_000;
/** An app that a notice has just started isn't connected to the broker yet, and would miss that the stream begins. */
const CONNECTING_MS = 8000, LOOK_MS = 200;
async function whenListening(isOver: () => boolean) {
  for (let waited = 0; !isListening() && waited < CONNECTING_MS && !isOver(); waited += LOOK_MS) await new Promise(resolve => { setTimeout(resolve, LOOK_MS); });
}

/** `broken`: the stream goes on, but doesn't reach this phone. */
type LiveState = 'starting' | 'live' | 'missing' | 'over' | 'broken';

/** What a dashcam sees now, sent by way of the cloud. While somebody watches, its SIM card is used up. */
export function useLiveStream({ request_id, eye_device_id }: EventParam) {
  const page = usePage();
  const state = ref<LiveState>('starting');
  /** Each start has its own number. */
  const picture = shallowRef<{ address: string; start: number }>();
  let stream: StreamName = { app_name: '', stream_name: '' };
  let asking: Promise<unknown> | undefined;
  let isSwitching = false, hasLeft = false;
  let stopWaiting = () => {};

  function endWait(started: boolean) {
    stopWaiting();
    if (!isSwitching) {
      if (!started) state.value = 'missing';
      return;
    }
    isSwitching = false;
    _hideLoader();
    if (!started) _showToast('切换摄像头失败');
  }
  function wait() {
    stopWaiting();
    stopWaiting = page.after(PATIENCE_MS, () => endWait(false));
  }

  async function ask() {
    await whenListening(() => hasLeft);
    if (hasLeft) return;
    const reply = await _getVtlApi('', 'POST Device/requestLive', { request_id, eye_device_id }, 'NO');
    if (reply?.code !== 200 || !reply.data?.live_info) return endWait(false);
    const { app_name, stream_name } = reply.data.live_info;
    stream = { app_name, stream_name };
    sendEvent('mqttmesstype', { type: '4', ...stream });
  }
  const request = () => asking = ask();

  function start() {
    if (hasLeft) return;
    state.value = 'starting';
    wait();
    void request();
  }
  const play = (address: string) => {
    picture.value = { address, start: (picture.value?.start ?? 0) + 1 };
    state.value = 'live';
  };

  async function switchCamera() {
    if (isSwitching) return;
    isSwitching = true;
    _showLoader('摄像头切换中');
    wait();
    const reply = await _getVtlApi('', 'PATCH Device/switchCamera', { eye_device_id }, 'NO', { changes: [] });
    if (reply?.code === 200) await request(); else endWait(false);
  }

  page.listen('live_start', async started => {
    const reply = await _getVtlApi('', 'PATCH common/liveWatch', started, 'NO');
    if (hasLeft) return;
    const address = reply?.code === 200 ? reply.data?.live_info?.live_url : undefined;
    endWait(Boolean(address));
    if (address) play(address);
    else if (reply?.msg) void showAlert(reply.msg, '提示');
  });
  page.listen('live_close', ({ type }) => {
    if (type === 2) return leave();
    // The other camera's stream is on its way.
    if (isSwitching) return;
    stopWaiting();
    state.value = 'over';
    void showAlert('直播已结束', '提示');
  });

  /** The cloud hears once that nobody watches any more, also when another notice takes this page's place. */
  async function leave() {
    if (hasLeft) return;
    hasLeft = true;
    stopWaiting();
    if (isSwitching) _hideLoader();
    isSwitching = false;
    picture.value = undefined;
    // A stream that is still being asked for would go on without a name.
    await asking;
    void _getVtlApi('', 'PATCH common/liveWatch', { status: 2, ...stream, protocol: '' }, 'NO', { unseen: true });
  }
  onScopeDispose(leave);

  return {
    state, picture, start, switchCamera,
    breakOff: () => { if (state.value === 'live') state.value = 'broken'; },
    again: () => { if (state.value === 'broken') play(picture.value!.address); else start(); },
  };
}
