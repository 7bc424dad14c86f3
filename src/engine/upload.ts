import { overBreaks } from './again';
import { type Carrying, readFile } from './files';
import { phone } from './phone';

/** Behind a proxy the line breaks like this, for example when the host starts anew. */
const FROM_PROXY = 502;
/** A large video may take longer, as long as it moves. */
const STALLED_MS = 120_000;

/** Puts a file into the company's storage under this key, once more if the line breaks. The headers say for whom. Settles with whether it arrived. */
export async function upload(path: string, key: string, headers: Record<string, string>, { tell, signal }: Carrying = {}) {
  if (!phone.online) return false;
  const file = await readFile(path);
  const ending = await overBreaks(again => put(file, key, { ...headers, ...again }, { tell, signal }), ended => ended === 'broken' && phone.online);
  return ending === 'arrived';
}

function put(file: Blob, key: string, headers: Record<string, string>, { tell, signal }: Carrying) {
  return new Promise<'arrived' | 'broken' | 'failed'>(resolve => {
    if (signal?.aborted) return resolve('failed');
    const request = new XMLHttpRequest();
    request.open('PUT', `/storage/${key.split('/').map(encodeURIComponent).join('/')}`);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    let patience: ReturnType<typeof setTimeout> | undefined;
    const wait = () => {
      clearTimeout(patience);
      patience = setTimeout(() => request.abort(), STALLED_MS);
    };
    const end = (ending: 'arrived' | 'broken' | 'failed') => {
      clearTimeout(patience);
      resolve(ending);
    };
    request.upload.onprogress = ({ loaded, total }) => {
      wait();
      tell?.(total ? Math.floor(100 * loaded / total) : 0);
    };
    request.onload = () => end(request.status === 200 ? 'arrived' : request.status === FROM_PROXY ? 'broken' : 'failed');
    request.onerror = () => end('broken');
    request.onabort = () => end('failed');
    signal?.addEventListener('abort', () => request.abort());
    wait();
    request.send(file);
  });
}
