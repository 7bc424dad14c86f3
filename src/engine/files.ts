/** Files of this run by their paths: pictures that were taken, cut or marked. */
const files = new Map<string, Blob>();

export function keepFile(file: Blob) {
  const path = URL.createObjectURL(file);
  files.set(path, file);
  return path;
}

/** A kept file, or the one behind any other address. */
export async function readFile(path: string) {
  return files.get(path) ?? (await fetch(path)).blob();
}

/** Gives a picture to the phone: its browser puts it where downloads go. */
export async function savePicture(path: string, name: string) {
  const link = document.createElement('a');
  link.href = files.has(path) ? path : URL.createObjectURL(await readFile(path));
  link.download = name;
  link.click();
}
