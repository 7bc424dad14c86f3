import { onScopeDispose } from 'vue';
import { sendEvent } from '@/engine/events';
import { refreshAllPages } from '@/widget/script/auto-refresh';

/** Calls the stand-in's control API: POST with `body`, otherwise GET. `undefined` with real servers. */
export async function callStandIn<Reply>(path: string, body?: object) {
  const response = await fetch(`/standin/${path}`, body && { method: 'POST', body: JSON.stringify(body) }).catch(
    () => undefined,
  );
  return response?.ok ? ((await response.json()) as Reply) : undefined;
}

/** The panel has changed data: all open pages read again. */
export function refreshPages() {
  refreshAllPages();
  sendEvent('PAYOK');
}

const POLL_MS = 3000;
/** Calls `update` every 3 s while the panel is open. */
export function poll(update: () => unknown) {
  void update();
  const timer = setInterval(update, POLL_MS);
  onScopeDispose(() => clearInterval(timer));
}
