import type { Examples } from '../examples';

export const carCare = {
};

export const carCareExamples: Examples<typeof carCare> = {
};
