import type { Examples } from '../examples';

export const promotions = {
};

export const promotionsExamples: Examples<typeof promotions> = {
};
