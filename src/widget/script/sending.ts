import { ref } from 'vue';

/** What a button starts runs once at a time: `sending` is true until it has ended, and further taps do nothing meanwhile. */
export function useSending<Args extends unknown[]>(work: (...args: Args) => unknown) {
  const sending = ref(false);
  async function send(...args: Args) {
    if (sending.value) return;
    sending.value = true;
    try { await work(...args); } finally { sending.value = false; }
  }
  return { sending, send };
}
