import { createStallTimer, readFile, type TransferOptions, waitUntilVisible } from './files';
import { phone } from './phone';
import { sendWithRetries } from './retry';
import { keepScreenOn } from './screen-lock';

/** Status from a proxy while the host restarts. Other requests aren't repeated then, but a file may arrive twice. */
const BAD_GATEWAY = 502;
/** Status from the host if the login isn't valid. */
const UNAUTHORIZED = 401;
/** Timeout without progress, not for the whole file. */
const STALL_TIMEOUT_MS = 120_000;

interface UploadOptions extends TransferOptions {
  /** Gets the host's reply, as JSON, if the login isn't valid. */
  onRefused?: (reply: string) => void;
}

/**
 * Uploads a file, given itself or by its URL, to the company's storage, where `key` is its path. Retries if the
 * connection breaks; true if it arrived. `headers` hold the login. Pass `firstSentAt` if an earlier call has sent the same
 * file under this key: it may have arrived.
 */
export async function upload(
  source: Blob | string,
  key: string,
  headers: Record<string, string>,
  { firstSentAt, ...options }: UploadOptions & { firstSentAt?: number } = {},
) {
  if (!phone.online) return false;
  const file = await readFile(source);
  const allowSleep = keepScreenOn();
  const result = await sendWithRetries(
    retryHeaders => uploadOnce(file, key, { ...headers, ...retryHeaders }, options),
    outcome => outcome === 'connectionLost' && phone.online,
    firstSentAt,
  ).finally(allowSleep);
  return result === 'arrived';
}

function uploadOnce(
  file: Blob,
  key: string,
  headers: Record<string, string>,
  { onProgress, onRefused, signal }: UploadOptions,
) {
  return new Promise<'arrived' | 'connectionLost' | 'failed'>(resolve => {
    if (signal?.aborted) return resolve('failed');
    const request = new XMLHttpRequest();
    request.open('PUT', `/storage/${key.split('/').map(encodeURIComponent).join('/')}`);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    const stallTimer = createStallTimer(STALL_TIMEOUT_MS, () => request.abort());
    const finish = (result: 'arrived' | 'connectionLost' | 'failed') => {
      stallTimer.stop();
      resolve(result === 'connectionLost' ? waitUntilVisible().then(() => result) : result);
    };
    request.upload.onprogress = ({ loaded, total }) => {
      stallTimer.restart();
      onProgress?.(total ? Math.floor((100 * loaded) / total) : 0);
    };
    request.onload = () => {
      if (request.status === UNAUTHORIZED) onRefused?.(request.responseText);
      finish(request.status === 200 ? 'arrived' : request.status === BAD_GATEWAY ? 'connectionLost' : 'failed');
    };
    request.onerror = () => finish('connectionLost');
    request.onabort = () => finish(stallTimer.wasHidden() && !signal?.aborted ? 'connectionLost' : 'failed');
    signal?.addEventListener('abort', () => request.abort());
    request.send(file);
  });
}
