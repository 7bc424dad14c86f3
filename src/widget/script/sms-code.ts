import { ref } from 'vue';
import { usePage } from '@/engine/page';
import { _showToast } from './tk';
import { _getApi } from './url';

const WAIT_S = 60;

/** Counts the seconds until another code may be asked for; 0 is now. */
export function useCodeWait() {
  const page = usePage();
  const left = ref(0);
  let stop = () => {};
  function wait() {
    stop();
    const again = Date.now() + WAIT_S * 1000;
    left.value = WAIT_S;
    stop = page.repeat(1000, () => {
      left.value = Math.max(0, Math.round((again - Date.now()) / 1000));
      if (!left.value) stop();
    });
  }
  function end() {
    stop();
    left.value = 0;
  }
  return { left, wait, end };
}

/** A code by SMS: sends it, counts down to the next one, and knows which number it went to. */
export function useSmsCode() {
  const { left, wait } = useCodeWait();
  let sent: { tel: string; code?: string } | undefined;

  async function send(tel: string) {
    const reply = await _getApi('', 'My/sendMsg', { tel }, 'YES');
    if (!reply) return;
    _showToast(reply.msg);
    if (reply.status !== 200) return;
    sent = { tel, code: reply.code && String(reply.code) };
    wait();
  }

  return {
    left, send,
    /** The number that the last code went to, if there was one. */
    sentTo: () => sent?.tel,
    /** A code counts only for the number that it was sent to. Where the service has kept it, the service decides. */
    isRight: (tel: string, code: string) => sent !== undefined && sent.tel === tel && (sent.code ?? code) === code,
  };
}
