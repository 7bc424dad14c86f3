import { shallowRef } from 'vue';

/** Who waits for a code. The scanner lies over the whole screen as long as somebody does. */
export const scanning = shallowRef<(code?: string) => void>();

/** Ends the scanner with the code, or with none. False when it is not open. */
export function endScan(code?: string) {
  const tell = scanning.value;
  scanning.value = undefined;
  tell?.(code);
  return tell !== undefined;
}

/** Reads a QR code by camera or from a picture, or takes what is typed. Nothing when the person gives up. */
export function scanCode() {
  endScan();
  return new Promise<string | undefined>(resolve => { scanning.value = resolve; });
}
