import { onScopeDispose } from 'vue';
import { showAlert } from '@/engine/dialogs';
import { usePage } from '@/engine/page';
import { _vtlj_Api, type DeviceActRequest, tellDeviceRefusal } from '@/widget/script/dashcam/device';
import { _hideLoader, _showLoader } from '@/widget/script/tk';
import { _getVtlApi } from '@/widget/script/url';
import { openInWin } from '@/widget/script/win';

const AGAIN_MS = 5000, PATIENCE_MS = 20_000;
/** When the cloud is asked whether it has heard of it, should it not tell by itself. The last time decides. */
const LOOKS_MS = [16_000, 31_000, 46_000, 61_000];

/** Has the dashcam bind itself to the car, and waits until the cloud has heard of it. */
export function useBinding(car_id: string) {
  const page = usePage();
  /** What ends the timers of the attempt under way. */
  let timers: (() => void)[] | undefined;

  function stopTimers() { for (const stop of timers?.splice(0) ?? []) stop(); }
  function end() {
    if (!timers) return;
    stopTimers();
    timers = undefined;
    _hideLoader();
  }
  onScopeDispose(end);
  function fail(text: string) {
    end();
    void showAlert(text, '提示');
  }

  let bound = false;
  /** The cloud may tell twice. */
  function succeed(etc?: number) {
    end();
    if (bound) return;
    bound = true;
    openInWin({ name: 'vtl-bangding-success', page: 'vtl-bangding-success', title: '绑定成功', data: { car_id, etc } });
  }
  // Also when it comes after the wait has been given up.
  page.listen('device_bind_success', () => succeed());

  /** Looks whether the cloud has the dashcam in its list, and runs `otherwise` if not. */
  async function look(own: typeof timers, otherwise?: () => void) {
    const reply = await _getVtlApi('', 'user/device', '', 'NO', { unseen: true });
    if (own !== timers) return;
    const found = reply?.code === 200 ? (reply.data || []).findLast(({ device_info }) => device_info && String(device_info.car_id) === String(car_id)) : undefined;
    if (found) succeed(found.etc); else otherwise?.();
  }
  function waitForCloud(own: NonNullable<typeof timers>) {
    stopTimers();
    const since = Date.now();
    const looks = [...LOOKS_MS];
    own.push(page.repeat(1000, () => {
      if (!looks.length || Date.now() - since < looks[0]!) return;
      looks.shift();
      void look(own, looks.length ? undefined : () => fail('绑定超时请重新绑定'));
    }));
  }

  /** The dashcam is told again and again until it answers. */
  return function bind(command: Omit<DeviceActRequest<'bind'>, 'act' | 'car_id'>) {
    end();
    const own: NonNullable<typeof timers> = timers = [];
    const since = Date.now();
    let taken = false;
    _showLoader('绑定中');
    const send = async () => {
      const reply = await _vtlj_Api('', { act: 'bind', car_id, ...command }, 'NO', { unseen: true, changes: ['user/device'] });
      if (own !== timers || taken) return;
      if (reply.error_code === 0) {
        taken = true;
        waitForCloud(own);
      } else if (reply.error_code === 400) {
        stopTimers();
        // It may refuse because it is bound already, by a command whose answer was lost.
        await look(own, () => {
          end();
          tellDeviceRefusal(reply);
        });
      } else if (Date.now() - since > PATIENCE_MS) fail('设备绑定失败请重新绑定');
    };
    own.push(page.repeat(AGAIN_MS, send));
    void send();
  };
}
