import type { Examples } from '../examples';

export const mall = {
};

export const mallExamples: Examples<typeof mall> = {
};
