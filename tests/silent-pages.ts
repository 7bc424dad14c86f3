/** Pages that keep a refusal to themselves while they open, by part. Whoever mends one takes it out: a page that tells the reason may not stand here. */
export const silentPages: Record<string, string[]> = {
  'car-care': [
  ],
  energy: [
  ],
  mall: [
  ],
};
