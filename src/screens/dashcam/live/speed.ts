import { onScopeDispose } from 'vue';
import { usePage } from '@/engine/page';
import { store } from '@/engine/store';
import { _vtlj_Api } from '@/widget/script/dashcam/device';

/** Bytes a second that the dashcam may send while somebody looks at what it films. */
const FULL = 200 * 1024;
const HEARTBEAT_MS = 90_000;
const TRIES = 4, AGAIN_MS = 3000;

let asked = 0;
/** A dashcam that refuses is asked again for the same, unless something else has been asked for meanwhile. Also works for a page that has closed. */
async function limit(token: string, speed: number | undefined) {
  const order = ++asked;
  if (!speed) return;
  for (let tries = 0; tries < TRIES && order === asked; tries++) {
    if (tries) await new Promise(resolve => setTimeout(resolve, AGAIN_MS));
    if (order !== asked) return;
    const { error_code, error_msg } = await _vtlj_Api('', { act: 'limit', speed, token }, 'NO', { unseen: true });
    if (error_code !== 400 && error_code !== -1 && error_msg !== '无效token') return;
  }
}

/** The dashcam sends at full speed while the calling page is open and the app is in front. Else it would use up its SIM card. */
export function useFullSpeed(token: string) {
  const page = usePage();
  let stopHeartbeat: (() => void) | undefined;

  function slowDown() {
    if (!stopHeartbeat) return;
    stopHeartbeat();
    stopHeartbeat = undefined;
    void limit(token, Number(store.get('limit_speed')));
  }
  function speedUp() {
    stopHeartbeat?.();
    stopHeartbeat = page.repeat(HEARTBEAT_MS, () => _vtlj_Api('', { act: 'keep', token }, 'NO', { unseen: true }));
    void limit(token, FULL);
  }
  const leave = () => {
    store.remove('is_inrecorder');
    slowDown();
  };

  page.listen('close_kd', ({ type }) => { if (type === 1) leave(); else slowDown(); });
  page.listen('open_kd', speedUp);
  onScopeDispose(leave);
  speedUp();
  store.set('is_inrecorder', '1');
}
