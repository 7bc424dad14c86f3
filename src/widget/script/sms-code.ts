import { useCountdown } from './countdown';
import { _showToast } from './tk';
import { _getApi } from './url';

const WAIT_S = 60;

/** Countdown in seconds until another code can be requested. */
export function useCodeCountdown() {
  const { secondsLeft, start, stop } = useCountdown();
  return { secondsLeft, startCountdown: () => start(WAIT_S), stopCountdown: stop };
}

/** Sends an SMS code, counts down to the next and remembers the phone number. */
export function useSmsCode() {
  const { secondsLeft, startCountdown } = useCodeCountdown();
  let lastCode: { tel: string; code: string } | undefined;

  async function send(tel: string) {
    const reply = await _getApi('My/sendMsg', { tel }, { changes: [] });
    if (!reply) return;
    _showToast(reply.msg);
    if (reply.status !== 200) return;
    lastCode = { tel, code: String(reply.code ?? '') };
    startCountdown();
  }

  return {
    secondsLeft,
    send,
    /** Whether this page has sent its last code to another number. */
    wasSentElsewhere: (tel: string) => lastCode !== undefined && lastCode.tel !== tel,
    /**
     * Whether the code fits this number. If the server didn't return the code, or an earlier page has requested it, any
     * counts as correct, as only the server can check it.
     */
    isCorrect: (tel: string, code: string) => !lastCode || (lastCode.tel === tel && (lastCode.code || code) === code),
  };
}
