import { computed, shallowRef } from 'vue';
import { useCountdown } from './countdown';
import { _showToast } from './tk';
import { _getApi } from './url';

const WAIT_S = 60;

/** Countdown in seconds until another code can be requested. */
export function useCodeCountdown() {
  const { secondsLeft, start, stop } = useCountdown();
  return { secondsLeft, startCountdown: () => start(WAIT_S), stopCountdown: stop };
}

/** Sends an SMS code to the number that `getTel` returns, and counts down until that number can get another one. */
export function useSmsCode(getTel: () => string) {
  const { secondsLeft, startCountdown } = useCodeCountdown();
  const lastCode = shallowRef<{ tel: string; code: string }>();
  const wasSentElsewhere = () => lastCode.value !== undefined && lastCode.value.tel !== getTel();

  async function send() {
    const tel = getTel();
    const reply = await _getApi('My/sendMsg', { tel }, { changes: [] });
    if (!reply) return;
    _showToast(reply.msg);
    if (reply.status !== 200) return;
    lastCode.value = { tel, code: String(reply.code ?? '') };
    startCountdown();
  }

  return {
    secondsLeft: computed(() => (wasSentElsewhere() ? 0 : secondsLeft.value)),
    send,
    /** Whether this page has sent its last code to another number. */
    wasSentElsewhere,
    /**
     * Whether the code fits the number. If the server didn't return the code, or an earlier page has requested it, any
     * counts as correct, as only the server can check it.
     */
    isCorrect: (code: string) => !lastCode.value || (!wasSentElsewhere() && (lastCode.value.code || code) === code),
  };
}
