import { ref } from 'vue';
import { usePage } from '@/engine/page';
import { _showToast } from './tk';
import { _getApi } from './url';

const WAIT_S = 60;

/** Countdown in seconds until another code can be requested. */
export function useCodeCountdown() {
  const page = usePage();
  const secondsLeft = ref(0);
  let stop = () => {};
  function startCountdown() {
    stop();
    const endsAt = Date.now() + WAIT_S * 1000;
    secondsLeft.value = WAIT_S;
    stop = page.repeat(1000, () => {
      secondsLeft.value = Math.max(0, Math.round((endsAt - Date.now()) / 1000));
      if (!secondsLeft.value) stop();
    });
  }
  function stopCountdown() {
    stop();
    secondsLeft.value = 0;
  }
  return { secondsLeft, startCountdown, stopCountdown };
}

/** Sends an SMS code, counts down to the next and remembers the phone number. */
export function useSmsCode() {
  const { secondsLeft, startCountdown } = useCodeCountdown();
  let lastCode: { tel: string; code?: string } | undefined;

  async function send(tel: string) {
    const reply = await _getApi('', 'My/sendMsg', { tel }, 'YES');
    if (!reply) return;
    _showToast(reply.msg);
    if (reply.status !== 200) return;
    lastCode = { tel, code: reply.code && String(reply.code) };
    startCountdown();
  }

  return {
    secondsLeft, send,
    /** Phone number of the last code, if any. */
    sentTo: () => lastCode?.tel,
    /** Whether the code fits this number. If the server didn't return the code, only the server can check it. */
    isCorrect: (tel: string, code: string) => lastCode !== undefined && lastCode.tel === tel && (lastCode.code ?? code) === code,
  };
}
