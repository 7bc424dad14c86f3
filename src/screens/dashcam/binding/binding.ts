import { onScopeDispose } from 'vue';
import { showAlert } from '@/engine/dialogs';
import { usePage } from '@/engine/page';
import { _vtlj_Api, type DeviceActRequest, showDeviceRefusal } from '@/widget/script/dashcam/hotspot';
import { _hideLoader, _showLoader } from '@/widget/script/tk';
import { _getVtlApi } from '@/widget/script/url';
import { openInWin } from '@/widget/script/win';

const RETRY_MS = 5000;
const TIMEOUT_MS = 20_000;
/** When to ask the cloud whether the dashcam is bound, unless it has said so by itself. The last check decides. */
const CHECK_TIMES_MS = [16_000, 31_000, 46_000, 61_000];

/** Binds the dashcam to the car, and waits until the cloud confirms it. */
export function useBinding(car_id: string) {
  const page = usePage();
  /** Replies to an earlier attempt are ignored. */
  let lastAttemptId = 0;
  let isRunning = false;
  let stopTimer = () => {};

  function end() {
    lastAttemptId++;
    stopTimer();
    if (isRunning) _hideLoader();
    isRunning = false;
  }
  onScopeDispose(end);
  function fail(text: string) {
    end();
    void showAlert(text, '提示');
  }

  let isBound = false;
  /** May be called twice. */
  function succeed(etc?: number) {
    end();
    if (isBound) return;
    isBound = true;
    openInWin({ name: 'vtl-bangding-success', page: 'vtl-bangding-success', title: '绑定成功', data: { car_id, etc } });
  }
  // Counts even after the wait has timed out.
  page.listen('device_bind_success', () => succeed());

  /** Checks whether the cloud lists the dashcam; if not, calls `onMissing`. */
  async function checkCloud(attemptId: number, onMissing?: () => void) {
    const reply = await _getVtlApi('user/device', {}, { loader: false, isSilent: true });
    if (attemptId !== lastAttemptId) return;
    const found =
      reply?.code === 200
        ? (reply.data || []).findLast(({ device_info }) => device_info && String(device_info.car_id) === String(car_id))
        : undefined;
    if (found) succeed(found.etc);
    else onMissing?.();
  }
  function waitForCloud(attemptId: number) {
    stopTimer();
    const startTime = Date.now();
    const checkTimes = [...CHECK_TIMES_MS];
    stopTimer = page.repeat(1000, () => {
      if (!checkTimes.length || Date.now() - startTime < checkTimes[0]!) return;
      checkTimes.shift();
      void checkCloud(attemptId, checkTimes.length ? undefined : () => fail('绑定超时请重新绑定'));
    });
  }

  /**
   * Sends the command every 5 s until the dashcam accepts it or says why not. The first other failure after 20 s ends
   * the attempt.
   */
  return function bind(command: Omit<DeviceActRequest<'bind'>, 'act' | 'car_id'>) {
    end();
    const attemptId = lastAttemptId;
    isRunning = true;
    const startTime = Date.now();
    let isAccepted = false;
    _showLoader('绑定中');
    const send = async () => {
      const reply = await _vtlj_Api(
        { act: 'bind', car_id, ...command },
        { loader: false, isSilent: true, changes: ['user/device'] },
      );
      if (attemptId !== lastAttemptId || isAccepted) return;
      if (reply.error_code === 0) {
        isAccepted = true;
        waitForCloud(attemptId);
      } else if (reply.error_code === 400) {
        stopTimer();
        // The dashcam may be bound already, by a command whose answer was lost.
        await checkCloud(attemptId, () => {
          end();
          showDeviceRefusal(reply);
        });
      } else if (Date.now() - startTime > TIMEOUT_MS) fail('设备绑定失败请重新绑定');
    };
    stopTimer = page.repeat(RETRY_MS, send);
    void send();
  };
}
