/** Uploaded pictures' names, by slot number. */
export type PhotoSlots = (string | undefined)[];

/** Number of filled slots from `start` on. */
export const countPhotos = (slots: PhotoSlots, start = 0) => slots.slice(start).filter(Boolean).length;

/** Picture paths joined by commas, as the mutual-aid plan needs them. */
export const joinPhotoPaths = (slots: PhotoSlots, folder: string) =>
  slots
    .filter(Boolean)
    .map(name => `${folder}/${name}`)
    .join(',');
