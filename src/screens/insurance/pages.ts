import type { Examples } from '../examples';

export const insurance = {
};

export const insuranceExamples: Examples<typeof insurance> = {
};
