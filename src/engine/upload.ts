import { readFile } from './files';
import { phone } from './phone';

const SECONDS = 120;

/** Puts a file into the company's storage under this key. The headers say for whom. Settles with whether it arrived; tells how far it is, in percent. */
export async function upload(path: string, key: string, headers: Record<string, string>, progress: (percent: number) => void = () => {}) {
  if (!phone.online) return false;
  const file = await readFile(path);
  return new Promise<boolean>(resolve => {
    const request = new XMLHttpRequest();
    request.open('PUT', `/storage/${key.split('/').map(encodeURIComponent).join('/')}`);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.timeout = SECONDS * 1000;
    request.upload.onprogress = ({ loaded, total }) => progress(total ? Math.floor(100 * loaded / total) : 0);
    request.onload = () => resolve(request.status === 200);
    request.onerror = request.ontimeout = () => resolve(false);
    request.send(file);
  });
}
