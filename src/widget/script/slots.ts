/** Pictures in numbered places, by their names in the storage. */
export type Slots = (string | undefined)[];

/** How many places hold a picture, from the one at `start` on. */
export const photonums = (slots: Slots, start = 0) => slots.slice(start).filter(Boolean).length;

/** The pictures with their folder, in order, as the mutual-aid plan wants them. */
export const photonumstr = (slots: Slots, folder: string) => slots.filter(Boolean).map(name => `${folder}/${name}`).join(',');
