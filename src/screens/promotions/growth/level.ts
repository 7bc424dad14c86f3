const grey = '#a9b1bf';
/** From how much growth on a level has its colour, the highest first. */
const bands: [from: number, colour: string][] = [[15000, '#d9a441'], [8000, '#8e5bd8'], [3000, '#1c87ff']];
const GREEN_ABOVE = 1000;
export const levelColour = (growth: number) => bands.find(([from]) => growth >= from)?.[1] ?? (growth > GREEN_ABOVE ? '#1fbf8f' : grey);

/** How far the next level is, in whole per cent. Without a next level the bar stays empty. */
export const progressOf = (growth: number, next: number) => next > 0 ? Math.min(100, Math.max(0, Math.round(growth / next * 100))) : 0;
