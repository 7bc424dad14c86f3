import { shallowRef } from 'vue';

/** Callback that waits for a code; the scanner is shown while it is set. */
export const onScanned = shallowRef<(code?: string) => void>();

/** Closes the scanner and hands over the code. False if it wasn't open. */
export function endScan(code?: string) {
  const callback = onScanned.value;
  onScanned.value = undefined;
  callback?.(code);
  return callback !== undefined;
}

/** Asks for a QR code: by camera, from a picture or typed. `undefined` if the user cancels. */
export function scanCode() {
  endScan();
  return new Promise<string | undefined>(resolve => {
    onScanned.value = resolve;
  });
}
