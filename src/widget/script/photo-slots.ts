/** Uploaded pictures' names, by slot number. */
export type PhotoSlots = (string | undefined)[];

export const countPhotos = (slots: PhotoSlots) => slots.filter(Boolean).length;

/** Picture paths joined by commas, as the mutual-aid plan needs them. */
export const joinPhotoPaths = (slots: PhotoSlots, folder: string) =>
  slots
    .filter(Boolean)
    .map(name => `${folder}/${name}`)
    .join(',');
