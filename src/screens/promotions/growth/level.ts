const grey = '#a9b1bf';
/** Lowest growth value for each colour, highest first. */
const bands: [from: number, colour: string][] = [
  [15000, '#d9a441'],
  [8000, '#8e5bd8'],
  [3000, '#1c87ff'],
];
const GREEN_ABOVE = 1000;
export const getLevelColour = (growth: number) =>
  bands.find(([from]) => growth >= from)?.[1] ?? (growth > GREEN_ABOVE ? '#1fbf8f' : grey);

/** Progress towards the next level in per cent. 0 without a next level. */
export const getProgressPercent = (growth: number, next: number) =>
  next > 0 ? Math.min(100, Math.max(0, Math.round((growth / next) * 100))) : 0;
