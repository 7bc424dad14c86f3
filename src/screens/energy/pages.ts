import type { Examples } from '../examples';

export const energy = {
};

export const energyExamples: Examples<typeof energy> = {
};
