import { subscribeTo } from './events';

/**
 * Keeps the screen on until the returned function is called: a phone that locks itself ends transfers and live
 * pictures. Older browsers can't keep it on.
 */
export function keepScreenOn() {
  let lock: Promise<WakeLockSentinel | void> | undefined;
  const requestLock = () => {
    if ('wakeLock' in navigator)
      lock = navigator.wakeLock.request('screen').catch(() => {
        // Refused, for example while the battery is low.
      });
  };
  requestLock();
  // The browser gives the lock up when the app is hidden.
  const stopListening = subscribeTo('resume', requestLock);
  return () => {
    stopListening();
    void lock?.then(sentinel => sentinel?.release());
  };
}
