import { overBreaks } from './again';

/** Files of this run by their paths: pictures that were taken, cut or marked. */
const files = new Map<string, Blob>();

export function keepFile(file: Blob) {
  const path = URL.createObjectURL(file);
  files.set(path, file);
  return path;
}

const hosts = import.meta.env.VITE_FILE_HOSTS?.split(/[\s,]+/) ?? [];
/** Where a page may read what stands at this address: the host carries it from the servers that the settings name. */
export function readable(address: string) {
  const host = /^https?:\/\/([^/?#]+)/i.exec(address)?.[1];
  return host && hosts.includes(host) ? `/files/?${new URLSearchParams({ url: address })}` : address;
}

/** A kept file, or the one behind any other address. */
export async function readFile(path: string) {
  return files.get(path) ?? (await fetch(readable(path))).blob();
}

const STALLED_MS = 30_000;
/** Long work of somebody who may give it up. */
export interface Carrying {
  /** Hears how many percent are there, if that is known. */
  tell?: (percent: number) => void;
  signal?: AbortSignal;
}
/** Fetches a whole file, once more if the line breaks. Nothing when it can't be had, also when no more of it comes. */
export async function download(address: string, how: Carrying = {}) {
  const file = await overBreaks(again => fetchWhole(address, again, how), ended => ended === 'broken');
  return file === 'broken' ? undefined : file;
}
async function fetchWhole(address: string, headers: Record<string, string>, { tell, signal }: Carrying) {
  if (signal?.aborted) return undefined;
  const stalled = new AbortController();
  signal?.addEventListener('abort', () => stalled.abort());
  let patience: ReturnType<typeof setTimeout> | undefined;
  const wait = () => {
    clearTimeout(patience);
    patience = setTimeout(() => stalled.abort(), STALLED_MS);
  };
  wait();
  try {
    const answer = await fetch(readable(address), { headers, signal: stalled.signal, cache: 'no-store' });
    if (answer.status !== 200 || !answer.body) return undefined;
    const length = Number(answer.headers.get('content-length'));
    const reader = answer.body.getReader();
    const parts: BlobPart[] = [];
    let got = 0;
    for (let part = await reader.read(); !part.done; part = await reader.read()) {
      wait();
      parts.push(part.value);
      got += part.value.length;
      if (length) tell?.(Math.min(100, Math.floor(got * 100 / length)));
    }
    return got && got >= length ? new Blob(parts, { type: answer.headers.get('content-type') ?? '' }) : undefined;
  } catch { return stalled.signal.aborted ? undefined : 'broken'; } finally { clearTimeout(patience); }
}

/** The browser has long begun to write the file then. */
const WRITTEN_MS = 60_000;
/** Gives a file to the phone: its browser puts it where downloads go. */
export function saveFile(file: Blob, name: string) {
  const address = URL.createObjectURL(file);
  const link = Object.assign(document.createElement('a'), { href: address, download: name });
  link.click();
  setTimeout(() => URL.revokeObjectURL(address), WRITTEN_MS);
}

export const savePicture = async (path: string, name: string) => saveFile(await readFile(path), name);
