import { onScopeDispose } from 'vue';
import { usePage } from '@/engine/page';
import { store } from '@/engine/store';
import { _vtlj_Api } from '@/widget/script/dashcam/hotspot';

/** Data rate in bytes per second while the user watches. */
const FULL_RATE = 200 * 1024;
const HEARTBEAT_MS = 90_000;
const TRIES = 4;
const RETRY_MS = 3000;

let lastRequestId = 0;
/** Sets the dashcam's data rate. Refusals are retried unless a newer call comes, also after the page has closed. */
async function setDataRate(token: string, speed: number | undefined) {
  const requestId = ++lastRequestId;
  if (!speed) return;
  for (let tries = 0; tries < TRIES && requestId === lastRequestId; tries++) {
    if (tries) await new Promise(resolve => setTimeout(resolve, RETRY_MS));
    if (requestId !== lastRequestId) return;
    const { error_code, error_msg } = await _vtlj_Api(
      { act: 'limit', speed, token },
      { loader: false, isSilent: true },
    );
    if (error_code !== 400 && error_code !== -1 && error_msg !== '无效token') return;
  }
}

/** The dashcams' tokens, one for each open page that needs the full rate: an album may cover the live view. */
const tokensInUse: string[] = [];

/**
 * Full data rate while the page is open and the app in the foreground. Otherwise the SIM card's data would be used up.
 */
export function useFullDataRate(token: string) {
  const page = usePage();
  let stopHeartbeat: (() => void) | undefined;

  function slowDown() {
    if (!stopHeartbeat) return;
    stopHeartbeat();
    stopHeartbeat = undefined;
    void setDataRate(token, Number(store.get('limit_speed')));
  }
  function speedUp() {
    stopHeartbeat?.();
    stopHeartbeat = page.repeat(HEARTBEAT_MS, () =>
      _vtlj_Api({ act: 'keep', token }, { loader: false, isSilent: true }),
    );
    void setDataRate(token, FULL_RATE);
  }
  let hasLeft = false;
  function leave() {
    if (hasLeft) return;
    hasLeft = true;
    tokensInUse.splice(tokensInUse.indexOf(token), 1);
    if (tokensInUse.includes(token)) return;
    store.remove('is_inrecorder');
    slowDown();
  }

  page.listen('close_kd', ({ type }) => {
    if (type === 1) leave();
    else slowDown();
  });
  page.listen('open_kd', speedUp);
  onScopeDispose(leave);
  tokensInUse.push(token);
  speedUp();
  store.set('is_inrecorder', '1');
}
